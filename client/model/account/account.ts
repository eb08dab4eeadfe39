import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { LocatedError } from '../../util/errors.ts'
import { type AnyId, idValue, idValues } from '../../util/ids.ts'
import { filterMap } from '../../util/lists.ts'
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
  updateIdSet,
} from '../entity.ts'
import { GroupList } from '../group/list.ts'
import { AccountNotificationPreferenceSet } from '../preferences.ts'
import { BlockedEntities } from './blocked.ts'
import { AccountDefaults } from './defaults.ts'
import { applyFriendChange, readFriend } from './friends.ts'
import { GroupMembership } from './membership.ts'

export const assertIsQualifiedAccount: RecordCheck<P.Account.Account, 'id'> = recordCheck('Account', ['id'])
export function assertAccount(account: Account | null | undefined): asserts account is Account {
  if (!account) throw new LocatedError('assertAccount', 'Account is not defined.')
}

/** The private data of one of the user's accounts. */
export class Account extends EntityModel<P.Id.AccountId> {
  attachments: AttachmentSet
  blocked: BlockedEntities
  creatables: CreatableIds
  created: Date | null
  defaults: AccountDefaults
  /** Start of each friendship, keyed by account ID. */
  friends = new Map<number, Date>()
  /** IDs of the accounts that have sent a friend request to this account. */
  friendRequests = new Set<number>()
  /** Friend requests that this account has sent, by email address or account ID. */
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
    for (const [id, friend] of record.friends ?? []) readFriend(this, id, friend)
    for (const [{ value: id }, preferences] of record.groups ?? [])
      this.memberships.set(id, new GroupMembership(preferences))
    if (record.groupLists && record.groupListIdList) {
      for (const [id, list] of record.groupLists) this.groupListsById.set(id.value, new GroupList(id, list))
      this.groupListIdOrder = idValues(record.groupListIdList)
    }
  }
  get groupIds() {
    return new Set(this.memberships.keys())
  }
  get pinnedGroupIds(): number[] {
    return Array.from(this.memberships).flatMap(([id, { favorite }]) => (favorite ? id : []))
  }
  /** In display order. */
  get groupLists(): GroupList[] {
    return filterMap(this.groupListIdOrder, id => this.groupListsById.get(id))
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
  applyChange(change: P.Account.AccountChange): void {
    applyChangeHandler(this, changeHandlers, change)
  }
  applyFriendChange(friendId: P.Account.FriendId, change: P.Account.FriendChange): void {
    applyFriendChange(this, friendId, change)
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

const LOCATION = 'Account/applyChange'
const changeHandlers: ChangeHandlers<Account, P.Account.AccountChange> = {
  Attachments: update('attachments'),
  Blocked: ({ blocked }, { is, value: entry }) =>
    updateIdSet(is === 'AccountIds' ? 'blockedAccountIds' : 'blockedGroupIds')(blocked, entry),
  Creatable: ignore,
  Creatables: (account, change) => account.creatables.applyChange(change),
  CreationListIdList: ignore,
  Defaults: ({ defaults }, change) =>
    change.Match({
      LibraryId: id => defaults.updateDefaultLibraryId(id),
      WalletId: id => defaults.updateDefaultWalletId(id),
    }),
  Friend: (account, { friendId, change }) => account.applyFriendChange(friendId, change),
  GroupList: (account, { groupListId, change }) => {
    if (change.IsOfKind('Create'))
      account.groupListsById.set(groupListId.value, new GroupList(groupListId, change.value))
    else account.getGroupList(groupListId)?.applyChange(change)
  },
  GroupListIdList: (account, ids) => {
    account.groupListIdOrder = idValues(ids)
  },
  Groups: (account, { groupId, change }) => applyGroupsChange(account, groupId.value, change),
  Library: (account, { libraryId }) => {
    if (libraryId) account.torvelLibraryId = libraryId
  },
  NotificationPreferences: (account, preferences) => {
    account.notificationPreferences = new AccountNotificationPreferenceSet(preferences)
  },
  PlayIds: updateIdSet('playIds'),
  RecentEmojiIds: (account, ids) => account.setRecentEmojiIds(ids),
  UnreadNotificationIds: ignore,
  UserId: (account, id) => {
    account.user = new P.User.User({ ...account.user, id })
  },
  Create: throwOnChange(LOCATION, 'Create changes should not be applied to an existing account.'),
  Profile: throwOnChange(LOCATION, 'Profile changes should be applied to the profile, not the account.'),
}

function applyGroupsChange({ defaults, memberships }: Account, id: number, change: P.Account.GroupsChange) {
  if (change.IsOfKind('Insert')) {
    memberships.set(id, new GroupMembership(change.value))
    defaults.mergeGroupDefaults(id, change.value.defaults)
  } else if (change.is === 'Remove') {
    memberships.delete(id)
    defaults.updateGroupDefaultLibraryId(id, null)
    defaults.updateGroupDefaultWalletId(id, null)
  } else memberships.get(id)?.applyChange(change)
}
