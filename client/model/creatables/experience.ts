import * as P from '#protocol'
import { defaultPictures } from '../../images.ts'
import { dateOf } from '../../util/dates.ts'
import { idValues } from '../../util/ids.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  ignore,
  setValue,
  throwOnChange,
  update,
  updateIdSet,
} from '../entity.ts'
import { AccentColor } from '../values/color.ts'
import { ExperienceReleaseStatus, MinimumAge, PlayerCountInfo } from '../values/experience.ts'
import { CoverPictureSource, ProfilePictureSource } from '../values/picture.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedExperience: OwnedCheck<P.Creation.Creation> = ownedCheck('Experience')

/** An experience, which the protocol calls a creation. */
export class Experience extends Creatable<P.Id.CreationId> {
  accentColor: AccentColor
  ageRange: MinimumAge
  caption: string
  cover: CoverPictureSource
  readonly created: Date | null
  description: string
  playerCount: PlayerCountInfo
  productIds: Set<number>
  profilePicture: ProfilePictureSource
  releaseStatus: ExperienceReleaseStatus
  visibility: EntityVisibility
  constructor(record: Owned<P.Creation.Creation>) {
    super(record)
    this.accentColor = new AccentColor(record.coverColor)
    this.ageRange = new MinimumAge(record)
    this.caption = record.caption?.value ?? ''
    this.cover = new CoverPictureSource(record.cover)
    this.created = dateOf(record.created)
    this.description = record.description?.value ?? ''
    this.playerCount = new PlayerCountInfo(record)
    this.productIds = new Set(idValues(record.productIds))
    this.profilePicture = new ProfilePictureSource(record.picture, defaultPictures.experience())
    this.releaseStatus = new ExperienceReleaseStatus(record)
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Creation.CreationChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.CreationId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<Experience, P.Creation.CreationChange> = {
  ...creatableChangeHandlers,
  AgeRange: update('ageRange'),
  Caption: setValue('caption'),
  Cover: update('cover'),
  CoverColor: update('accentColor'),
  Credits: ignore,
  Description: setValue('description'),
  Embargoes: ignore,
  Picture: update('profilePicture'),
  PlayerCount: update('playerCount'),
  ProductIds: updateIdSet('productIds'),
  ReleaseStatus: update('releaseStatus'),
  Visibility: update('visibility'),
  Create: throwOnChange('Experience/applyChange', 'Create changes should not be applied to an existing experience.'),
}
