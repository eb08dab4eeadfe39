import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { AttachmentSet } from '../attachments.ts'
import { CreatableIds } from '../creatableIds.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  EntityModel,
  ignore,
  type Qualified,
  type RecordCheck,
  recordCheck,
  throwOnChange,
  update,
} from '../entity.ts'
import { Members } from './members.ts'

type Required = 'id' | 'profile'
export const assertIsQualifiedGroup: RecordCheck<P.Group.Group, Required> = recordCheck('Group', ['id', 'profile'])

export class Group extends EntityModel<P.Id.GroupId> {
  attachments: AttachmentSet
  chatId: number | null
  creatables: CreatableIds
  created: Date | null
  members: Members
  torvelLibraryId: P.Id.LibraryId | null
  constructor(record: Qualified<P.Group.Group, Required>) {
    super(record.id)
    this.attachments = new AttachmentSet(record.attachments)
    this.chatId = record.chat?.chatId?.value ?? null
    this.creatables = new CreatableIds(record.creatables)
    this.created = dateOf(record.created)
    this.members = new Members(record)
    this.torvelLibraryId = record.libraryId ?? null
  }
  get hasChat() {
    return this.chatId !== null
  }
  get libraryId() {
    return this.torvelLibraryId?.value ?? null
  }
  applyChange(change: P.Group.GroupChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.GroupId(this.torvelId), label)
  }
  toCreator() {
    return P.Auth.Creator.GroupId(this.torvelId)
  }
}

const LOCATION = 'Group/applyChange'
const changeHandlers: ChangeHandlers<Group, P.Group.GroupChange> = {
  Attachments: update('attachments'),
  Chat: (group, event) => {
    group.chatId = event.chatId.value
  },
  Creatable: ignore,
  Creatables: (group, change) => group.creatables.applyChange(change),
  Library: (group, event) => {
    if (event.libraryId) group.torvelLibraryId = event.libraryId
  },
  Member: (group, { accountId, change }) => group.members.applyMemberChange(accountId, change),
  Role: (group, { roleId, change }) => group.members.applyRoleChange(roleId, change),
  Create: throwOnChange(LOCATION, 'Create changes should not be applied to an existing group.'),
  Post: throwOnChange(LOCATION, 'Post changes should be applied to posts.'),
  Profile: throwOnChange(LOCATION, 'Profile changes should be applied to the group profile itself.'),
}
