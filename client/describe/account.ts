import type * as P from '#protocol'
import type { Account } from '../model/account/account.ts'
import { friendsRoute } from '../navigation/routes.ts'
import { useAccountStore } from '../stores/account.ts'
import { useGroupStore } from '../stores/group.ts'
import type { AnyId } from '../util/ids.ts'
import { describeAttachmentsChange } from './attachments.ts'
import { describeCreatableChange, describeCreatablesChange } from './creatables.ts'
import { type Described, describe, type EventDescription, undescribed } from './description.ts'
import { resolveAccountName, resolveGroupName } from './names.ts'
import { groupRoute } from './routes.ts'
import { describeProfileFieldChange, PROFILE_FIELDS, profilePhrase, pronounsFor, VISIBILITIES } from './sentences.ts'

const GROUPS_ROUTE = { name: 'group:groups' }
const REQUESTS_ROUTE = { name: 'account:friends:inboundRequests' }
const SETTINGS_ROUTE = { name: 'account:settings' }

export async function describeAccountChange(
  change: P.Account.AccountChange,
  accountId: AnyId,
): Promise<EventDescription> {
  const { activeAccount, getAccount } = useAccountStore()
  const owner = getAccount(accountId) ?? activeAccount
  const { Your, your } = await pronounsFor(owner)
  return change.Match<Described>({
    Attachments: attachments => describeAttachmentsChange(attachments, `${your} account`),
    Blocked: blocked => describeBlockedChange(blocked, owner),
    Creatable: event => describeCreatableChange(event, owner),
    Creatables: creatables => describeCreatablesChange(creatables, owner),
    Friend: friend => describeFriendChange(friend, owner),
    GroupList: list => describeGroupListChange(list, owner),
    Groups: groups => describeGroupsChange(groups, owner),
    Profile: profile => describeProfileChange(profile, accountId),
    Create: () => describe('AccountCreated', `${Your} account was created.`),
    CreationListIdList: () => describe('CreationListsReordered', `${Your} creation lists were reordered.`),
    GroupListIdList: () => describe('GroupListsReordered', `${Your} group lists have been reordered.`, GROUPS_ROUTE),
    NotificationPreferences: () =>
      describe('NotificationPreferences', `${Your} notification preferences have changed.`, {
        name: 'account:notifications:preferences',
      }),
    RecentEmojiIds: () => describe('RecentEmojis', `${Your} recent emojis have been changed.`),
    UnreadNotificationIds: () => describe('UnreadNotifications', `${Your} unread notifications have been updated.`),
    Defaults: undescribed,
    Library: undescribed,
    PlayIds: undescribed,
    UserId: undescribed,
  })
}

const STATES = {
  Active: 'active',
  Deactivated: 'deactivated',
  Deleted: 'deleted',
  DeletionPending: 'pending deletion',
}
const STATUSES = { Busy: 'busy', Online: 'online', Offline: 'offline' }

export async function describeProfileChange(
  change: P.Account.ProfileChange,
  accountId: AnyId,
): Promise<EventDescription> {
  const field = (kind: keyof typeof PROFILE_FIELDS, value?: string) =>
    describeProfileFieldChange(`Profile${kind}`, PROFILE_FIELDS[kind], accountId, undefined, value)
  const who = await profilePhrase(accountId)
  return change.Match<Described>({
    Cover: () => field('Cover'),
    CoverColor: () => field('CoverColor'),
    Description: () => field('Description'),
    LastSeen: () => field('LastSeen'),
    Links: () => field('Links'),
    Listings: () => field('Listings'),
    Name: ({ value }) => field('Name', value),
    Online: ({ value: online }) =>
      online
        ? describe('ProfileOnline', `${who} has come online.`)
        : describe('ProfileOffline', `${who} has went offline.`),
    Picture: () => field('Picture'),
    State: state => describe('ProfileState', `${who} is now ${STATES[state.is]}.`),
    Status: status => describe('ProfileStatus', `${who} is now appearing as ${STATUSES[status.is]}.`),
    StatusMessage: ({ value }) => field('StatusMessage', value),
    Visibility: visibility => describe('ProfileVisibility', `${who} is now ${VISIBILITIES[visibility.is]}.`),
  })
}

export async function describeBlockedChange(
  change: P.Account.BlockedChange,
  owner: Account | null = useAccountStore().activeAccount,
): Promise<EventDescription> {
  const { You } = await pronounsFor(owner)
  const [kind, whom] = change.IsOfKind('AccountIds')
    ? (['Account', 'an account'] as const)
    : (['Group', 'a group'] as const)
  return change.value.IsOfKind('Insert')
    ? describe(`${kind}Blocked`, `${You} blocked ${whom}.`, SETTINGS_ROUTE)
    : describe(`${kind}Unblocked`, `${You} unblocked ${whom}.`, SETTINGS_ROUTE)
}

export async function describeFriendChange(
  { friendId, change }: P.Account.FriendEvent,
  owner: Account | null = useAccountStore().activeAccount,
): Promise<EventDescription> {
  const { You, you, Your, your } = await pronounsFor(owner)
  const friend = await friendId.Match<string | Promise<string>>({
    AccountId: id => resolveAccountName(id),
    EmailAddress: ({ value }) => value,
  })
  const route = friendsRoute()
  const isFriend = () => friendId.IsOfKind('AccountId') && owner?.isFriendOf(friendId.value)
  return change.Match({
    Accepted: () => describe('FriendRequestAccepted', `${friend} is now ${your} friend.`, route),
    Cancelled: () =>
      describe('FriendRequestCancelled', `${Your} friend request with ${friend} has been cancelled.`, route),
    Invited: role =>
      role.IsOfKind('Receiver')
        ? describe('FriendInvited', `${friend} invited ${you} to be their friend.`, isFriend() ? route : REQUESTS_ROUTE)
        : describe('FriendInvited', `${You} invited ${friend} to join Mirevo as ${your} friend.`, route),
    Rejected: () =>
      describe('FriendRequestRejected', `${Your} friend request with ${friend} has been rejected.`, route),
    Unfriended: () => describe('Unfriended', `${friend} is no longer ${your} friend.`, route),
  })
}

export async function describeGroupsChange(
  { groupId, change }: P.Account.GroupsEvent,
  owner: Account | null = useAccountStore().activeAccount,
): Promise<EventDescription> {
  const { You, Your, have } = await pronounsFor(owner)
  const group = await resolveGroupName(groupId)
  const isInvited = () => !!owner && !!useGroupStore().getGroup(groupId)?.members.isInvited(owner.id)
  return change.Match({
    Insert: () =>
      isInvited()
        ? describe('GroupInvitationReceived', `${You} ${have} been invited to ${group}.`, GROUPS_ROUTE)
        : describe('GroupAdded', `${You} ${have} been added to ${group}.`),
    NotificationPreferences: () =>
      describe(
        'GroupNotificationPreferences',
        `${Your} notification preferences for ${group} have changed.`,
        groupRoute('group:notifications:preferences', groupId),
      ),
    Favorite: ({ value: favorite }) =>
      favorite
        ? describe('GroupFavorited', `${You} favorited ${group}.`)
        : describe('GroupUnfavorited', `${You} unfavorited ${group}.`),
    Remove: () => describe('GroupRemoved', `${You} ${have} been removed from ${group}.`),
  })
}

export function describeGroupListChange(
  { groupListId, change }: P.Account.GroupListEvent,
  owner: Account | null = useAccountStore().activeAccount,
): EventDescription {
  const list = owner?.getGroupList(groupListId)?.name || 'A group list'
  return change.Match({
    Create: ({ name }) =>
      describe(
        'GroupListCreated',
        `${name?.value ? `The ${name.value} group list` : 'A group list'} has been created.`,
        GROUPS_ROUTE,
      ),
    Description: () => describe('GroupListDescription', `${list} had its description changed.`, GROUPS_ROUTE),
    GroupIdList: () => describe('GroupListReordered', `${list} has been reordered.`, GROUPS_ROUTE),
    Name: ({ value }) => describe('GroupListName', `A group list has been renamed to "${value}".`, GROUPS_ROUTE),
  })
}
