import { beforeEach, expect, it } from 'vitest'
import * as P from '#protocol'
import { attachment } from '../model/entity.ts'
import type { Group } from '../model/group/group.ts'
import { useAccountStore } from '../stores/account.ts'
import { useGroupStore } from '../stores/group.ts'
import { describeAccountChange, describeBlockedChange, describeFriendChange, describeGroupsChange } from './account.ts'
import { describeChatChange } from './chat.ts'
import type { DescribedRoute } from './description.ts'
import { describeEvent } from './event.ts'
import {
  Active,
  type Case,
  expectDescriptions,
  fillTestStores,
  Inactive,
  Insert,
  name,
  Private,
  Public,
  Remove,
  valueId,
} from './testing.ts'

const { AccountChange, BlockedChange, FriendChange, FriendId, GroupListChange, GroupsChange, ProfileChange } = P.Account
const { GroupChange, MemberChange, RoleChange } = P.Group
const { MessageChange, MessagesChange } = P.Chat
const { BootEvent } = P.Aggregate

const accountId = (id: number) => new P.Id.AccountId(id)
const groupId = (id: number) => new P.Id.GroupId(id)
const flag = (value: boolean) => new P.TorvelRuntime.TorvelBool(value)
const uuid = new P.Common.Uuid('a')
const color = new P.Rgb.Color(new P.Rgb.Red(1), new P.Rgb.Green(2), new P.Rgb.Blue(3))
const seconds = new P.Torvel.SecondClock(1n)
const LACKING = ['Error', 'This event is lacking expected data.'] as const

let group: Group
beforeEach(() => {
  ;({ group } = fillTestStores())
})

const describeAccount = (change: P.Account.AccountChange) =>
  describeEvent(BootEvent.Account(new P.Account.AccountEvent({ accountId: accountId(1), change })))
const describeGroup = (change: P.Group.GroupChange) =>
  describeEvent(BootEvent.Group(new P.Group.GroupEvent({ groupId: groupId(5), change })))

it('describes baseline and email events, and reports missing data', () => {
  // Never resolves, so that the test fails if a missing group is requested from the server.
  Object.assign(useGroupStore(), { requestGroupProfile: () => new Promise(() => {}) })
  return expectDescriptions(describeEvent, [
    [BootEvent.Baseline(new P.Aggregate.Baseline()), 'Baseline', 'Baseline event received.'],
    [BootEvent.Email(new P.Account.EmailEvent()), 'Email Event', 'An email event was received.'],
    [
      BootEvent.Account(new P.Account.AccountEvent({ change: AccountChange.Create(new P.Account.Account()) })),
      ...LACKING,
    ],
    [BootEvent.Profile(new P.Account.ProfileEvent({ change: ProfileChange.Name(name('Eve')) })), ...LACKING],
    [BootEvent.Group(new P.Group.GroupEvent({ groupId: groupId(5) })), ...LACKING],
    [BootEvent.Instance(new P.Instance.InstanceEvent()), ...LACKING],
    [
      BootEvent.Group(new P.Group.GroupEvent({ groupId: groupId(6), change: GroupChange.Create(new P.Group.Group()) })),
      'Error',
      'Could not retrieve the group needed for this event.',
    ],
  ])
})

it('describes events in a group that the user has left by its name and without a route', () => {
  useGroupStore().groups.clear()
  return expectDescriptions(describeGroup, [
    [
      GroupChange.Member(new P.Group.MemberEvent(accountId(2), MemberChange.Accepted())),
      'New Member',
      'Ben has joined Makers.',
    ],
  ])
})

it('describes changes of an account', () => {
  const ids = new P.Data.ValueIdSet([valueId(1)])
  const settings = { name: 'account:settings' }
  const groups = { name: 'group:groups' }
  const groupList = (change: P.Account.GroupListChange, id = 1) =>
    AccountChange.GroupList(new P.Account.GroupListEvent(new P.Id.GroupListId(id), change))
  return expectDescriptions(describeAccount, [
    [AccountChange.Create(new P.Account.Account()), 'Account Created', 'Your account was created.'],
    [
      AccountChange.CreationListIdList(new P.Id.CreationListIdList()),
      'Experience Lists Reordered',
      'Your creation lists were reordered.',
    ],
    [
      AccountChange.GroupListIdList(new P.Id.GroupListIdList()),
      'Group Lists Reordered',
      'Your group lists have been reordered.',
      groups,
    ],
    [
      AccountChange.NotificationPreferences(new P.Account.AccountNotificationPreferences()),
      'Notification Preferences Changed',
      'Your notification preferences have changed.',
      { name: 'account:notifications:preferences' },
    ],
    [
      AccountChange.RecentEmojiIds(new P.Account.RecentEmojiIds()),
      'Recent Emojis Changed',
      'Your recent emojis have been changed.',
    ],
    [
      AccountChange.UnreadNotificationIds(P.Common.EntriesChange.Insert(ids)),
      'Unread Notifications Changed',
      'Your unread notifications have been updated.',
    ],
    [AccountChange.PlayIds(Insert(valueId(1))), ...LACKING],
    [AccountChange.Defaults(P.Account.DefaultsChange.LibraryId(new P.Id.LibraryId(1))), ...LACKING],
    [
      AccountChange.Attachments(
        P.Attachment.AttachmentsChange.Insert(attachment(P.Attachment.AttachmentTarget.AssetId(new P.Id.AssetId(1)))),
      ),
      'Attachment Added',
      'An asset was added as an attachment to your account.',
    ],
    [
      AccountChange.Creatables(P.Creatable.CreatablesChange.CreationIds(Insert(valueId(1)))),
      'Experience Added',
      'an Experience was added.',
    ],
    [
      AccountChange.Blocked(BlockedChange.AccountIds(Insert(valueId(2)))),
      'Account Blocked',
      'You blocked an account.',
      settings,
    ],
    [
      AccountChange.Blocked(BlockedChange.AccountIds(Remove(valueId(2)))),
      'Account Unblocked',
      'You unblocked an account.',
      settings,
    ],
    [
      AccountChange.Blocked(BlockedChange.GroupIds(Insert(valueId(5)))),
      'Group Blocked',
      'You blocked a group.',
      settings,
    ],
    [
      AccountChange.Blocked(BlockedChange.GroupIds(Remove(valueId(5)))),
      'Group Unblocked',
      'You unblocked a group.',
      settings,
    ],
    [
      groupList(GroupListChange.Create(new P.Account.GroupList({ name: name('Clubs') }))),
      'Group List Created',
      'The Clubs group list has been created.',
      groups,
    ],
    [
      groupList(GroupListChange.Create(new P.Account.GroupList())),
      'Group List Created',
      'A group list has been created.',
      groups,
    ],
    [
      groupList(GroupListChange.Description(new P.Common.Description('x'))),
      'Group List Description Changed',
      'Clubs had its description changed.',
      groups,
    ],
    [
      groupList(GroupListChange.GroupIdList(new P.Id.GroupIdList()), 2),
      'Group List Reordered',
      'A group list has been reordered.',
      groups,
    ],
    [
      groupList(GroupListChange.Name(name('Teams'))),
      'Group List Renamed',
      'A group list has been renamed to "Teams".',
      groups,
    ],
  ])
})

it('describes changes of friends, who may be known by name, by email address or not at all', async () => {
  const { Accepted, Cancelled, Invited, Rejected, Unfriended } = FriendChange
  const { Receiver, Sender } = P.Account.InviteRole
  const ben = FriendId.AccountId(accountId(2))
  const cases: [P.Account.FriendId, P.Account.FriendChange, string, string][] = [
    [ben, Accepted(P.Account.FriendAcceptance.Account()), 'Friend Request Accepted', 'Ben is now your friend.'],
    [ben, Cancelled(), 'Friend Request Cancelled', 'Your friend request with Ben has been cancelled.'],
    [ben, Rejected(), 'Friend Request Rejected', 'Your friend request with Ben has been rejected.'],
    [
      FriendId.EmailAddress(new P.Common.EmailAddress('eve@example.org')),
      Invited(Sender()),
      'Friend Invited',
      'You invited eve@example.org to join Mirevo as your friend.',
    ],
    [FriendId.AccountId(accountId(9)), Unfriended(), 'Unfriended', 'an unknown account is no longer your friend.'],
  ]
  const friends = { name: 'account:friends' }
  await expectDescriptions(
    describeAccount,
    cases.map(([friend, change, heading, body]) => [
      AccountChange.Friend(new P.Account.FriendEvent(friend, change)),
      heading,
      body,
      friends,
    ]),
  )
  const request = (route: DescribedRoute): Case<P.Account.AccountChange> => [
    AccountChange.Friend(new P.Account.FriendEvent(ben, Invited(Receiver()))),
    'Friend Invited',
    'Ben invited you to be their friend.',
    route,
  ]
  await expectDescriptions(describeAccount, [request({ name: 'account:friends:inboundRequests' })])
  useAccountStore().activeAccount!.friends.set(2, new Date())
  await expectDescriptions(describeAccount, [request(friends)])
})

it("describes changes of an account's groups, including invitations", async () => {
  const groups = (change: P.Account.GroupsChange, id = 5) =>
    AccountChange.Groups(new P.Account.GroupsEvent(groupId(id), change))
  const inserted = GroupsChange.Insert(new P.Account.GroupPreferences())
  await expectDescriptions(describeAccount, [
    [groups(inserted), 'Group Added', 'You have been added to Makers.'],
    [groups(inserted, 6), 'Group Added', 'You have been added to an unknown group.'],
    [
      groups(GroupsChange.NotificationPreferences(new P.Account.GroupNotificationPreferences())),
      'Group Notification Preferences Changed',
      'Your notification preferences for Makers have changed.',
      { name: 'group:notifications:preferences', params: { group: '5' } },
    ],
    [groups(GroupsChange.Favorite(flag(true))), 'Group Favorited', 'You favorited Makers.'],
    [groups(GroupsChange.Favorite(flag(false))), 'Group Unfavorited', 'You unfavorited Makers.'],
    [groups(GroupsChange.Remove()), 'Group Removed', 'You have been removed from Makers.'],
  ])
  group.members.applyMemberChange(1, MemberChange.Invited(new P.Group.Member({ state: P.Group.MemberState.Invited() })))
  await expectDescriptions(describeAccount, [
    [groups(inserted), 'Invited To Group', 'You have been invited to Makers.', { name: 'group:groups' }],
  ])
})

it("describes changes of the user's profile and of other profiles", async () => {
  const { DeletionPending, Deactivated, Deleted } = P.Account.AccountState
  const { Busy, Online, Offline } = P.Account.Status
  const describeProfile = (id: number) => (change: P.Account.ProfileChange) =>
    describeEvent(BootEvent.Profile(new P.Account.ProfileEvent({ accountId: accountId(id), change })))
  await expectDescriptions(describeProfile(1), [
    [ProfileChange.Cover(uuid), 'Cover Picture Changed', "Your profile's cover photo has been changed."],
    [ProfileChange.CoverColor(color), 'Accent Color Changed', "Your profile's accent color has been changed."],
    [
      ProfileChange.Description(new P.Common.Description('Hi')),
      'Description Changed',
      "Your profile's description has been changed.",
    ],
    [ProfileChange.LastSeen(seconds), '"Last Seen" Changed', `Your profile's "last seen" has been changed.`],
    [ProfileChange.Links(new P.Common.Links()), 'Links Changed', "Your profile's links has been changed."],
    [ProfileChange.Listings(new P.Common.Listings()), 'Listings Changed', "Your profile's listings has been changed."],
    [ProfileChange.Name(name('Eve')), 'Name Changed', "Your profile's name has been changed to Eve."],
    [ProfileChange.Name(name('')), 'Name Changed', "Your profile's name has been changed."],
    [ProfileChange.Picture(uuid), 'Profile Picture Changed', "Your profile's profile picture has been changed."],
    [
      ProfileChange.StatusMessage(new P.Common.StatusMessage('Away')),
      'Status Message Changed',
      "Your profile's status message has been changed to Away.",
    ],
    [ProfileChange.Online(flag(true)), 'Went Online', 'Your profile has come online.'],
    [ProfileChange.State(P.Account.AccountState.Active()), 'State Changed', 'Your profile is now active.'],
    [ProfileChange.State(Deactivated()), 'State Changed', 'Your profile is now deactivated.'],
    [ProfileChange.State(Deleted()), 'State Changed', 'Your profile is now deleted.'],
    [ProfileChange.State(DeletionPending()), 'State Changed', 'Your profile is now pending deletion.'],
    [ProfileChange.Status(Busy()), '"Appear As" Changed', 'Your profile is now appearing as busy.'],
    [ProfileChange.Status(Online()), '"Appear As" Changed', 'Your profile is now appearing as online.'],
    [ProfileChange.Status(Offline()), '"Appear As" Changed', 'Your profile is now appearing as offline.'],
    [ProfileChange.Visibility(Public()), 'Visibility Changed', 'Your profile is now public.'],
    [ProfileChange.Visibility(Private()), 'Visibility Changed', 'Your profile is now private.'],
  ])
  await expectDescriptions(describeProfile(2), [
    [ProfileChange.Name(name('Bob')), 'Name Changed', "Ben's name has been changed to Bob."],
    [ProfileChange.State(Deleted()), 'State Changed', 'Ben is now deleted.'],
    [ProfileChange.Status(Busy()), '"Appear As" Changed', 'Ben is now appearing as busy.'],
    [ProfileChange.Visibility(Private()), 'Visibility Changed', 'Ben is now private.'],
  ])
  await expectDescriptions(describeProfile(9), [
    [ProfileChange.Online(flag(false)), 'Went Offline', 'An unknown account has went offline.'],
  ])
})

it("refers to the user's inactive profiles by name", async () => {
  const studio = accountId(3)
  const groupLists = new P.Account.GroupLists([
    [new P.Id.GroupListId(1), new P.Account.GroupList({ name: name('Clients') })],
  ])
  const profile = new P.Account.Profile({ name: name('Studio') })
  const groupListIdList = new P.Id.GroupListIdList()
  useAccountStore().setAccount(new P.Account.Account({ id: studio, profile, groupLists, groupListIdList }), null)
  group.members.applyMemberChange(3, MemberChange.Invited(new P.Group.Member({ state: P.Group.MemberState.Invited() })))

  const { Accepted, Invited, Rejected } = FriendChange
  const friend = (change: P.Account.FriendChange) =>
    AccountChange.Friend(new P.Account.FriendEvent(FriendId.AccountId(accountId(2)), change))
  const groups = (change: P.Account.GroupsChange) => AccountChange.Groups(new P.Account.GroupsEvent(groupId(5), change))
  const reordered = P.Account.GroupListChange.GroupIdList(new P.Id.GroupIdList())
  const cases: [P.Account.AccountChange, string][] = [
    [AccountChange.Create(new P.Account.Account()), "Studio's account was created."],
    [AccountChange.Blocked(BlockedChange.GroupIds(Insert(valueId(5)))), 'Studio blocked a group.'],
    [friend(Accepted(P.Account.FriendAcceptance.Account())), "Ben is now Studio's friend."],
    [friend(Invited(P.Account.InviteRole.Receiver())), 'Ben invited Studio to be their friend.'],
    [friend(Rejected()), "Studio's friend request with Ben has been rejected."],
    [groups(GroupsChange.Insert(new P.Account.GroupPreferences())), 'Studio has been invited to Makers.'],
    [groups(GroupsChange.Remove()), 'Studio has been removed from Makers.'],
    [
      AccountChange.GroupList(new P.Account.GroupListEvent(new P.Id.GroupListId(1), reordered)),
      'Clients has been reordered.',
    ],
  ]
  const descriptions = cases.map(([change]) =>
    describeEvent(BootEvent.Account(new P.Account.AccountEvent({ accountId: studio, change }))),
  )
  expect((await Promise.all(descriptions)).map(({ body }) => body)).toEqual(cases.map(([, body]) => body))
})

it('addresses the user when the account is missing or unknown', async () => {
  const ben = FriendId.AccountId(accountId(2))
  const renamed = P.Commerce.WalletChange.Name(name('Purse'))
  const wallet = new P.Commerce.WalletEvent({ walletId: new P.Id.WalletId(1), change: renamed })
  const descriptions = [
    describeAccountChange(AccountChange.Create(new P.Account.Account()), accountId(9)),
    describeAccountChange(AccountChange.Creatable(P.Creatable.CreatableEvent.Wallet(wallet)), accountId(9)),
    describeBlockedChange(BlockedChange.AccountIds(Insert(valueId(2)))),
    describeFriendChange(new P.Account.FriendEvent(ben, FriendChange.Rejected())),
    describeGroupsChange(new P.Account.GroupsEvent(groupId(5), GroupsChange.Remove())),
  ]
  expect((await Promise.all(descriptions)).map(({ body }) => body)).toEqual([
    'Your account was created.',
    'A wallet was renamed to "Purse".',
    'You blocked an account.',
    'Your friend request with Ben has been rejected.',
    'You have been removed from Makers.',
  ])
})

it('describes changes of a group and its profile', () => {
  const profile = (
    change: P.Group.ProfileChange,
    ...words: [heading: string, body: string]
  ): Case<P.Group.GroupChange> => [GroupChange.Profile(change), ...words]
  const { ProfileChange: Change } = P.Group
  return expectDescriptions(describeGroup, [
    [GroupChange.Create(new P.Group.Group()), 'Group Created', 'Makers was created.'],
    [GroupChange.Library(new P.Commerce.LibraryEvent()), ...LACKING],
    [
      GroupChange.Creatables(P.Creatable.CreatablesChange.CreationListIds(Insert(valueId(1)))),
      'Experience List Added',
      'an Experience List was added to Makers.',
    ],
    [
      GroupChange.Attachments(
        P.Attachment.AttachmentsChange.Remove(attachment(P.Attachment.AttachmentTarget.AccountId(accountId(2)))),
      ),
      'Attachment Removed',
      'Ben was removed as an attachment from Makers.',
    ],
    profile(Change.Cover(uuid), 'Cover Picture Changed', "Makers's cover photo has been changed."),
    profile(Change.CoverColor(color), 'Accent Color Changed', "Makers's accent color has been changed."),
    profile(
      Change.Description(new P.Common.Description('Hi')),
      'Description Changed',
      "Makers's description has been changed.",
    ),
    profile(Change.Links(new P.Common.Links()), 'Links Changed', "Makers's links has been changed."),
    profile(Change.Name(name('Doers')), 'Name Changed', 'One of your groups has been renamed to "Doers".'),
    profile(Change.Picture(uuid), 'Profile Picture Changed', "Makers's profile picture has been changed."),
    profile(Change.State(Active()), 'State Changed', 'Makers has been activated.'),
    profile(Change.State(Inactive()), 'State Changed', 'Makers has been deactivated.'),
    profile(
      Change.StatusMessage(new P.Common.StatusMessage('Busy')),
      'Status Message Changed',
      "Makers's status message has been changed to Busy.",
    ),
    profile(Change.Visibility(Public()), 'Visibility Changed', 'Makers is now public.'),
  ])
})

it('describes changes of members and roles', async () => {
  const member = (change: P.Group.MemberChange, heading: string, body: string, id = 2): Case<P.Group.GroupChange> => [
    GroupChange.Member(new P.Group.MemberEvent(accountId(id), change)),
    heading,
    body,
    { name: 'group:members', params: { group: '5' } },
  ]
  const { Accepted, Declined, Invited, Left, Removed, Role } = MemberChange
  await expectDescriptions(describeGroup, [
    member(Accepted(), 'New Member', 'Ben has joined Makers.'),
    member(Declined(), 'Invitation Declined', 'Ben has declined their invitation to Makers.'),
    member(Invited(new P.Group.Member()), 'Invitation Sent', 'Ben has been invited to Makers.'),
    member(Left(), 'Member Left', 'An unknown account has left Makers.', 9),
    member(Removed(), 'Member Removed', 'Ben has been removed from Makers.'),
    member(Role(new P.Id.RoleId(3)), 'Member Role Changed', 'Ben had their role changed to Guide.'),
    member(Role(new P.Id.RoleId(4)), 'Member Role Changed', 'Ben had their role changed to an unknown role.'),
  ])
  const role = (change: P.Group.RoleChange, heading: string, body: string, id = 3): Case<P.Group.GroupChange> => [
    GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(id), change)),
    heading,
    body,
    id === 3
      ? { name: 'group:role', params: { group: '5', role: '3' } }
      : { name: 'group:roles', params: { group: '5' } },
  ]
  await expectDescriptions(describeGroup, [
    role(RoleChange.Create(new P.Group.Role()), 'Role Created', 'An unknown role in Makers was created.', 4),
    role(
      RoleChange.Description(new P.Common.Description('Leads')),
      'Role Description Changed',
      'The "Guide" role in Makers had its description changed.',
    ),
    role(RoleChange.Name(name('Scout')), 'Role Name Changed', 'A role in Makers was renamed to "Scout".'),
    role(
      RoleChange.Permissions(P.Permission.GroupPermissions.All()),
      'Role Permissions Changed',
      'The "Guide" role in Makers had its permissions changed.',
    ),
    role(RoleChange.State(Inactive()), 'Role State Changed', 'The "Guide" role in Makers was deleted.'),
  ])
})

it('describes changes of a chat and its messages', async () => {
  const route = { name: 'group:chat', params: { group: '5' } }
  const chat = (change: P.Chat.ChatChange, heading: string, body: string): Case<P.Group.GroupChange> => [
    GroupChange.Chat(new P.Chat.ChatEvent(new P.Id.ChatId(1), change)),
    heading,
    body,
    route,
  ]
  const messages = (change: P.Chat.MessagesChange, heading: string, body: string) =>
    chat(P.Chat.ChatChange.Messages(change), heading, body)
  const message = (change: P.Chat.MessageChange, heading: string, body: string): Case<P.Group.GroupChange> => {
    const event = new P.Chat.MessageEvent(new P.Id.MessageId(7), change)
    const [messageChange] = messages(MessagesChange.Message(event), heading, body)
    return [messageChange, heading, body, { ...route, query: { message: '7' } }]
  }
  const reaction = (change: P.Reaction.ReactionChange) =>
    MessageChange.Reaction(new P.Reaction.ReactionEvent(P.Reaction.Reaction.Emoji(new P.Id.EmojiId(1)), change))
  const time = new P.Reaction.AccountReactionTime(accountId(2), seconds)
  await expectDescriptions(describeGroup, [
    chat(P.Chat.ChatChange.Create(new P.Chat.Chat()), 'Chat Created', 'A new chat was created.'),
    chat(
      P.Chat.ChatChange.MessageCount(new P.Chat.MessageCount(12)),
      'Chat Message Count',
      "Makers's chat had its number of messages changed to 12.",
    ),
    chat(P.Chat.ChatChange.State(P.Chat.ChatState.Active()), 'Chat Unlocked', "Makers's chat was unlocked."),
    chat(P.Chat.ChatChange.State(P.Chat.ChatState.Locked()), 'Chat Locked', "Makers's chat was locked."),
    messages(
      MessagesChange.Progress(P.Common.ProgressChange.Started(accountId(2))),
      'Started Typing Message',
      'Ben started typing a message.',
    ),
    messages(
      MessagesChange.Progress(P.Common.ProgressChange.Stopped(accountId(9))),
      'Stopped Typing Message',
      'An unknown account stopped typing a message.',
    ),
    message(
      MessageChange.Create(new P.Chat.Message({ accountId: accountId(2) })),
      'Message Created',
      "Makers's chat has a new message from Ben.",
    ),
    message(
      MessageChange.Create(new P.Chat.Message({ accountId: accountId(9) })),
      'Message Created',
      "Makers's chat has a new message.",
    ),
    message(MessageChange.Create(new P.Chat.Message()), 'Message Created', "Makers's chat has a new message."),
    message(
      MessageChange.Element(new P.Display.Element()),
      'Message Content Edited',
      "Makers's chat had a message edited.",
    ),
    message(
      reaction(P.Reaction.ReactionChange.Insert(time)),
      'Message Reacted To',
      "Makers's chat had a message reacted to by Ben.",
    ),
    message(
      reaction(P.Reaction.ReactionChange.Remove(accountId(9))),
      'Message Unreacted To',
      "Makers's chat had a message unreacted to by an unknown account.",
    ),
    message(MessageChange.State(Active()), 'Message Restored', "Makers's chat had a message restored."),
    message(MessageChange.State(Inactive()), 'Message Deleted', "Makers's chat had a message deleted."),
  ])
  const attached = MessageChange.Attachments(
    P.Attachment.AttachmentsChange.Insert(attachment(P.Attachment.AttachmentTarget.GroupId(groupId(6)))),
  )
  const [change] = message(attached, '', '')
  await expectDescriptions(describeGroup, [
    [change, 'Attachment Added', "An unknown group was added as an attachment to a message in Makers's chat."],
  ])
})

it('describes an unnamed chat and adds the message to the query of the route', () =>
  expectDescriptions(
    change => describeChatChange(group, change, undefined, { name: 'group:chat', query: { find: 'cake' } }),
    [
      [
        P.Chat.ChatChange.Messages(
          MessagesChange.Message(new P.Chat.MessageEvent(new P.Id.MessageId(7), MessageChange.State(Active()))),
        ),
        'Message Restored',
        'A chat had a message restored.',
        { name: 'group:chat', query: { find: 'cake', message: '7' } },
      ],
    ],
  ))

it('rejects when the server refuses a request for a name', async () => {
  Object.assign(useAccountStore(), { requestProfile: () => Promise.reject(new Error('refused')) })
  const event = new P.Group.MemberEvent(accountId(9), MemberChange.Left())
  await expect(describeGroup(GroupChange.Member(event))).rejects.toThrow('refused')
})
