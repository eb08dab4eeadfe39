import * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'
import { isInstanceOf } from '../../util/classes.ts'
import { dateOf } from '../../util/dates.ts'
import { LocatedError } from '../../util/errors.ts'
import { type AnyId, idValue, idValues } from '../../util/ids.ts'
import { AttachmentSet } from '../attachments.ts'
import { attachment, EntityModel, type Qualified, type RecordCheck, recordCheck } from '../core.ts'
import { CreatableIds } from '../creatableIds.ts'
import type { GroupList } from '../group/list.ts'
import { AccountNotificationPreferenceSet } from '../preferences.ts'
import { BlockedEntities } from './blocked.ts'
import { AccountDefaults } from './defaults.ts'
import type { GroupMembership } from './membership.ts'

export const assertIsQualifiedAccount: RecordCheck<P.Account.Account, 'id'> = recordCheck('Account', ['id'])
export function assertAccount(account: Account | null | undefined): asserts account is Account {
  if (!account) throw new LocatedError('assertAccount', 'Account is not defined.')
}

/** The private side of one of the user's accounts. */
export class Account extends EntityModel<P.Id.AccountId> {
  attachments: AttachmentSet
  blocked: BlockedEntities
  creatables: CreatableIds
  created: Date | null
  defaults: AccountDefaults
  /** Since when each friend is one. */
  friends = new Map<number, Date>()
  /** Who asked this account. */
  friendRequests = new Set<number>()
  /** Whom this account asked. */
  outgoingInvites = { emailInvites: new Set<string>(), profiles: new Set<number>() }
  groupListIdOrder: number[] = []
  groupListsById = new Map<number, GroupList>()
  memberships = new Map<number, GroupMembership>()
  notificationPreferences: AccountNotificationPreferenceSet
  playIds: Set<number>
  recentEmojiIds: number[]
  torvelLibraryId: P.Id.LibraryId | null
  user: P.User.User | null
  constructor(record: Qualified<P.Account.Account, 'id'>, user: P.User.User | null) {
    super(record.id)
    this.attachments = new AttachmentSet(record.attachments)
    this.blocked = new BlockedEntities(record)
    this.creatables = new CreatableIds(record.creatables)
    this.created = dateOf(record.created)
    this.defaults = new AccountDefaults(record)
    this.notificationPreferences = new AccountNotificationPreferenceSet(record.notificationPreferences)
    this.playIds = new Set(idValues(record.playIds))
    this.recentEmojiIds = idValues(record.recentEmojiIds)
    this.torvelLibraryId = record.libraryId ?? null
    this.user = user
    if (record.friends || record.groups || record.groupLists) unbuilt()
  }
  get groupIds() {
    return new Set(this.memberships.keys())
  }
  get pinnedGroupIds(): number[] {
    return unbuilt()
  }
  /** In display order. */
  get groupLists(): GroupList[] {
    return unbuilt()
  }
  get libraryId() {
    return this.torvelLibraryId?.value ?? null
  }
  get identityRequester() {
    const { id, token } = this.user ?? {}
    return id && token ? new P.Requester(id, token) : null
  }
  setRecentEmojiIds(ids: P.Account.RecentEmojiIds) {
    this.recentEmojiIds = idValues(ids)
  }
  applyChange(_change: P.Account.AccountChange): void {
    unbuilt()
  }
  applyFriendChange(_friendId: P.Account.FriendId, _change: P.Account.FriendChange): void {
    unbuilt()
  }
  equals(other: unknown) {
    return isInstanceOf(other, Account) && other.id === this.id
  }
  getGroupList(id: AnyId) {
    return this.groupListsById.get(idValue(id)) ?? null
  }
  getGroupPreferences(groupId: AnyId) {
    return this.memberships.get(idValue(groupId)) ?? null
  }
  isFriendOf(accountId: AnyId) {
    return this.friends.has(idValue(accountId))
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.AccountId(this.torvelId), label)
  }
  toCreator() {
    return P.Auth.Creator.AccountId(this.torvelId)
  }
}
