import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { idValues } from '../../util/ids.ts'
import { applyChangeHandler, attachment, type ChangeHandlers, setValue, throwOnChange, update } from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedExperienceList: OwnedCheck<P.Creation.CreationList> = ownedCheck(
  'ExperienceList',
  'Experience List lacks required fields.',
)

/** A list of experiences in a user-defined order. */
export class ExperienceList extends Creatable<P.Id.CreationListId> {
  created: Date | null
  description: string
  experienceIds: number[]
  visibility: EntityVisibility
  constructor(record: Owned<P.Creation.CreationList>) {
    super(record)
    this.created = dateOf(record.created)
    this.description = record.description?.value ?? ''
    this.experienceIds = idValues(record.creationIdList)
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Creation.CreationListChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.CreationListId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<ExperienceList, P.Creation.CreationListChange> = {
  ...creatableChangeHandlers,
  CreationIdList: (list, ids) => {
    list.experienceIds = idValues(ids)
  },
  Description: setValue('description'),
  Visibility: update('visibility'),
  Create: throwOnChange(
    'ExperienceList/applyChange',
    'Create changes should not be applied to an existing experience list.',
  ),
}
