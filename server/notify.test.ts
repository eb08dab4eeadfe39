import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { calls } from '#protocol/table'
import { fieldOf } from './calls/setField.ts'
import type { Kind } from './creatables/kinds.ts'
import { type Person, startTestServer, type TestServer } from './testing.ts'

const { AccountChangeKind, GroupChangeKind } = P.ChangeKind
const { AccountChange, FriendAcceptance, FriendChange, FriendId, InviteRole } = P.Account
const { GroupChange, MemberChange, ProfileChange, RoleChange } = P.Group
const { MessageChange } = P.Chat
const { Creator } = P.Auth
const { Name, State, Visibility } = P.Common
const OWNER = new P.Id.RoleId(0)

let server: TestServer
/** Ben wants notifications for everything, and Ada makes the changes. */
let ben: Person
let ada: Person
let groupId: P.Id.GroupId

beforeAll(async () => {
  server = await startTestServer()
  ada = await server.newPerson('Ada')
  ben = await server.newPerson('Ben')
  groupId = await newGroup()
  await ada.changeMember(groupId, ben, invited())
  await ben.changeMember(groupId, ben, MemberChange.Accepted())

  const preferences = new P.Account.NotificationPreferences({ level: P.Account.NotificationLevel.Device() })
  const ofAccount = new P.Account.AccountNotificationPreferences(
    accountRows.map(([kind]) => [AccountChangeKind[kind](), preferences]),
  )
  const ofGroup = new P.Account.GroupNotificationPreferences(
    groupRows.map(([kind]) => [GroupChangeKind[kind](), preferences]),
  )
  const groupsChange = P.Account.GroupsChange.NotificationPreferences(ofGroup)
  for (const change of [
    AccountChange.NotificationPreferences(ofAccount),
    AccountChange.Groups(new P.Account.GroupsEvent(groupId, groupsChange)),
  ])
    await ben.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: ben.accountId, change }))
})
afterAll(() => server.close())

const idOf = (person: Person) => FriendId.AccountId(person.accountId)
const invite = FriendChange.Invited(InviteRole.Sender())
const accept = FriendChange.Accepted(FriendAcceptance.Account())
const invited = () => MemberChange.Invited(new P.Group.Member({ roleId: OWNER }))
const word = (text: string) =>
  new P.Display.Element({ kind: P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString(text)) })

const changeGroup = (change: P.Group.GroupChange, id?: P.Id.GroupId) =>
  ada.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId: id, change }))
async function newGroup() {
  const role = new P.Group.Role({ name: new Name('Owner'), permissions: P.Permission.GroupPermissions.All() })
  const group = new P.Group.Group({
    profile: new P.Group.Profile({ name: new Name('Chess') }),
    roles: new P.Group.Roles([[OWNER, role]]),
  })
  return (await changeGroup(GroupChange.Create(group))).groupId!
}

/** Changes the friendship of Ben and a new account in these steps, each by the given person. */
const friends = (steps: (newcomer: Person) => [who: Person, change: P.Account.FriendChange][]) => async () => {
  const newcomer = await server.newPerson('Friend')
  for (const [who, change] of steps(newcomer)) await who.changeFriend(idOf(who === ben ? newcomer : ben), change)
}
const members = (steps: (newcomer: Person) => [who: Person, change: P.Group.MemberChange][]) => async () => {
  const newcomer = await server.newPerson('Member')
  for (const [who, change] of steps(newcomer)) await who.changeMember(groupId, newcomer, change)
}
const profile = (change: P.Group.ProfileChange) => () => changeGroup(GroupChange.Profile(change), groupId)
const role = (change: P.Group.RoleChange) => async () => {
  const create = RoleChange.Create(new P.Group.Role({ name: new Name('Guest') }))
  const created = await changeGroup(GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(0), create)), groupId)
  const { roleId } = created.change!.value as P.Group.RoleEvent
  await changeGroup(GroupChange.Role(new P.Group.RoleEvent(roleId, change)), groupId)
}
const message = (change?: P.Chat.MessageChange) => async () => {
  const create = MessageChange.Create(new P.Chat.Message({ element: word('Hello') }))
  const event = await ada.changeMessage(groupId, 0, create)
  const { value } = (event.change!.value as P.Chat.ChatEvent).change as { value: { value: P.Chat.MessageEvent } }
  if (change) await ada.changeMessage(groupId, value.value.messageId.value, change)
}
const reaction = (change: () => P.Reaction.ReactionChange) => () =>
  message(
    MessageChange.Reaction(new P.Reaction.ReactionEvent(P.Reaction.Reaction.Emoji(new P.Id.EmojiId(7)), change())),
  )()

/** Creates an entity of any kind for an account or a group. */
async function make(who: Person, kind: Kind, creator: P.Auth.Creator, fields: object = {}) {
  const call = Object.keys(calls).find(name => name.endsWith(`Change${kind}`)) as 'AssetChangeAsset'
  const space = (P as any)[call.slice(0, -`Change${kind}`.length)]
  const more = kind === 'Emoji' ? { kind: P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString('🦊')) } : {}
  const record = new space[kind]({
    creator,
    name: new Name('New'),
    visibility: Visibility.Public(),
    ...more,
    ...fields,
  })
  const event: any = await who.call(
    call,
    new space[`Change${kind}Input`]({ change: space[`${kind}Change`].Create(record) }),
  )
  return event[`${fieldOf(kind)}Id`]
}
async function buy(who: Person, creator: P.Auth.Creator) {
  const seller = Creator.AccountId(ada.accountId)
  const creationId = await make(ada, 'Creation', seller)
  const kind = P.Product.ProductKind.CreationId(creationId)
  await make(who, 'Order', creator, {
    productId: await make(ada, 'Product', seller, { kind, state: State.Active() }),
    walletId: await make(who, 'Wallet', creator),
    libraryId: await make(who, 'Library', creator),
  })
}
/** Lets another profile of Ben act on behalf of his first one. */
const byOtherProfile = (work: (other: Person, creator: P.Auth.Creator) => Promise<unknown>) => async () =>
  work(await ben.addProfile('B'), Creator.AccountId(ben.accountId))
const ofGroup = (kind: Kind) => () => make(ada, kind, Creator.GroupId(groupId))

type Row<Kinds> = [kind: Exclude<keyof Kinds, number>, cause: () => Promise<unknown>]
const accountRows: Row<typeof AccountChangeKind.TorvelKind>[] = [
  [
    'FriendAccepted',
    friends(newcomer => [
      [ben, invite],
      [newcomer, accept],
    ]),
  ],
  [
    'FriendRejected',
    friends(newcomer => [
      [ben, invite],
      [newcomer, FriendChange.Rejected()],
    ]),
  ],
  [
    'FriendCancelled',
    friends(newcomer => [
      [newcomer, invite],
      [newcomer, FriendChange.Cancelled()],
    ]),
  ],
  [
    'FriendUnfriended',
    friends(newcomer => [
      [newcomer, invite],
      [ben, accept],
      [newcomer, FriendChange.Unfriended()],
    ]),
  ],
  ['GroupsInsert', async () => ada.changeMember(await newGroup(), ben, invited())],
  [
    'GroupsRemove',
    async () => {
      const id = await newGroup()
      for (const change of [invited(), MemberChange.Removed()]) await ada.changeMember(id, ben, change)
    },
  ],
  ['CreatablesWalletIdsInsert', byOtherProfile((other, creator) => make(other, 'Wallet', creator))],
  ['CreatablesLibraryIdsInsert', byOtherProfile((other, creator) => make(other, 'Library', creator))],
  ['CreatablesOrderIdsInsert', byOtherProfile(buy)],
]
const uuid = () => new P.Common.Uuid('00000000-0000-4000-8000-000000000000')
const groupRows: Row<typeof GroupChangeKind.TorvelKind>[] = [
  ...(['Asset', 'Catalog', 'Creation', 'Emoji', 'Gallery', 'Product', 'Reactables', 'Wallet'] as const).map(
    (kind): Row<typeof GroupChangeKind.TorvelKind> => [`Creatables${kind}IdsInsert`, ofGroup(kind)],
  ),
  ['CreatablesOrderIdsInsert', () => buy(ada, Creator.GroupId(groupId))],
  ['ChatMessageCreate', message()],
  ['ChatMessageElement', message(MessageChange.Element(word('Hi')))],
  ['ChatMessageState', message(MessageChange.State(State.Inactive()))],
  [
    'ChatMessageReactionInsert',
    reaction(() =>
      P.Reaction.ReactionChange.Insert(new P.Reaction.AccountReactionTime(ada.accountId, new P.Torvel.SecondClock(1n))),
    ),
  ],
  ['ChatMessageReactionRemove', reaction(() => P.Reaction.ReactionChange.Remove(ada.accountId))],
  ['MemberInvited', members(() => [[ada, invited()]])],
  [
    'MemberAccepted',
    members(newcomer => [
      [ada, invited()],
      [newcomer, MemberChange.Accepted()],
    ]),
  ],
  [
    'MemberDeclined',
    members(newcomer => [
      [ada, invited()],
      [newcomer, MemberChange.Declined()],
    ]),
  ],
  [
    'MemberLeft',
    members(newcomer => [
      [ada, invited()],
      [newcomer, MemberChange.Accepted()],
      [newcomer, MemberChange.Left()],
    ]),
  ],
  [
    'MemberRemoved',
    members(() => [
      [ada, invited()],
      [ada, MemberChange.Removed()],
    ]),
  ],
  [
    'MemberRole',
    members(() => [
      [ada, invited()],
      [ada, MemberChange.Role(OWNER)],
    ]),
  ],
  ['ProfileCover', profile(ProfileChange.Cover(uuid()))],
  [
    'ProfileCoverColor',
    profile(ProfileChange.CoverColor(new P.Rgb.Color(new P.Rgb.Red(1), new P.Rgb.Green(2), new P.Rgb.Blue(3)))),
  ],
  ['ProfileDescription', profile(ProfileChange.Description(new P.Common.Description('Chess')))],
  ['ProfileLinks', profile(ProfileChange.Links(new P.Common.Links()))],
  ['ProfileName', profile(ProfileChange.Name(new Name('Draughts')))],
  ['ProfilePicture', profile(ProfileChange.Picture(uuid()))],
  ['ProfileStatusMessage', profile(ProfileChange.StatusMessage(new P.Common.StatusMessage('Hi')))],
  ['ProfileVisibility', profile(ProfileChange.Visibility(Visibility.Private()))],
  ['RoleCreate', role(RoleChange.Name(new Name('Friend')))],
  ['RoleDescription', role(RoleChange.Description(new P.Common.Description('Friends')))],
  ['RoleName', role(RoleChange.Name(new Name('Friend')))],
  ['RolePermissions', role(RoleChange.Permissions(P.Permission.GroupPermissions.All()))],
  ['RoleState', role(RoleChange.State(State.Inactive()))],
]

test.each([...accountRows, ...groupRows])(
  'notifies accounts that have turned on notifications for %s',
  async (kind, cause) => {
    ben.client.events.length = 0
    await cause()
    const { level } = await ben.client.event(
      event =>
        event.IsOfKind('Notification') &&
        event.value.notification.kind?.value.changeKind?.is === kind &&
        event.value.notification,
    )
    expect(level!.is).toBe('Device')
  },
)

test('doesn’t notify accounts of their own changes', async () => {
  ben.client.events.length = 0
  const change = MessageChange.Create(new P.Chat.Message({ element: word('Hello') }))
  await ben.changeMessage(groupId, 0, change)
  await make(ben, 'Asset', Creator.GroupId(groupId))
  await make(ben, 'Wallet', Creator.AccountId(ben.accountId))
  await ben.changeMember(groupId, ben, MemberChange.Left())
  expect(ben.client.events.map(({ is }) => is)).not.toContain('Notification')
})

test('notifies a new owner regardless of the preferences', async () => {
  const reader = await server.newPerson('Reader')
  const role = new P.Group.Role({ name: new Name('Reader') })
  const created = await changeGroup(GroupChange.Role(new P.Group.RoleEvent(OWNER, RoleChange.Create(role))), groupId)
  const { roleId } = created.change!.value as P.Group.RoleEvent
  await ada.changeMember(groupId, reader, MemberChange.Invited(new P.Group.Member({ roleId })))
  await reader.changeMember(groupId, reader, MemberChange.Accepted())
  for (const given of [OWNER, roleId]) await ada.changeMember(groupId, reader, MemberChange.Role(given))
  const told = await reader.call(
    'NotificationGetNotifications',
    new P.Notification.GetNotificationsInput({ boundary: P.Data.Boundary.All() }),
  )
  expect(told.values.map(({ kind }) => kind!.value.changeKind!.is)).toEqual(['MemberInvited', 'MemberRole'])
})
