import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { isSameOwner } from '../creatables/owners.ts'
import type { Permission } from '../people/rights.ts'
import { callContext } from '../seed/callContext.ts'
import { addPicture } from '../seed/pictures.ts'
import { type Person, startTestServer, type TestServer } from '../testing.ts'

const { GroupChange, MemberChange, RoleChange } = P.Group
const { MessageChange } = P.Chat
const { Boundary } = P.Data
const [OWNER, POSTER, READER] = [0, 1, 2]

let server: TestServer
let ada: Person
let ben: Person
let cyd: Person

beforeAll(async () => {
  server = await startTestServer()
  ada = await server.newPerson('Ada')
  ben = await server.newPerson('Ben')
  cyd = await server.newPerson('Cyd')
})
afterAll(() => server.close())

const text = (content: string, ...more: P.Display.ElementKind[]) =>
  new P.Display.Element({
    kind: P.Display.ElementKind.Root(
      new P.Display.Elements(
        [P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString(content)), ...more].map(
          kind => new P.Display.Element({ kind }),
        ),
      ),
    ),
  })

const emptyParagraph = P.Display.ElementKind.Block(new P.Display.Elements())
const ACCENTS = '\u0301'.repeat(30)
/** The text of a deleted message for everybody except its author. */
const NO_TEXT = new P.Display.Element({
  kind: P.Display.ElementKind.Root(new P.Display.Elements([new P.Display.Element({ kind: emptyParagraph })])),
})

const role = (name: string, permissions?: P.Permission.GroupPermissions) =>
  new P.Group.Role({ name: new P.Common.Name(name), permissions })

async function newGroup(owner: Person) {
  const { All, Random } = P.Permission.GroupPermissions
  const write = P.Permission.GroupPermission.ChatMessageCreate()
  const group = new P.Group.Group({
    profile: new P.Group.Profile({ name: new P.Common.Name('Chess') }),
    roles: new P.Group.Roles([
      [new P.Id.RoleId(OWNER), role('Owner', All())],
      [new P.Id.RoleId(POSTER), role('Poster', Random(new P.Permission.GroupPermissionSet([write])))],
      [new P.Id.RoleId(READER), role('Reader', Random(new P.Permission.GroupPermissionSet()))],
    ]),
  })
  return (await changeGroup(owner, undefined, GroupChange.Create(group))).groupId!
}

const changeGroup = (who: Person, groupId: P.Id.GroupId | undefined, change: P.Group.GroupChange) =>
  who.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId, change }))
const changeRole = (who: Person, groupId: P.Id.GroupId, id: number, change: P.Group.RoleChange) =>
  changeGroup(who, groupId, GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(id), change)))
const invited = (roleId: number) => MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(roleId) }))
const write = (who: Person, groupId: P.Id.GroupId, element = text('Hello')) =>
  who.changeMessage(groupId, 0, MessageChange.Create(new P.Chat.Message({ element })))
const getMessages = async (who: Person, groupId: P.Id.GroupId, boundary = Boundary.All()) =>
  (await who.call('GroupGetMessages', new P.Group.GetMessagesInput({ groupId, boundary }))).values
const reaction = (change: P.Reaction.ReactionChange) =>
  MessageChange.Reaction(new P.Reaction.ReactionEvent(P.Reaction.Reaction.Emoji(new P.Id.EmojiId(7)), change))
const reacted = (who: Person) =>
  reaction(
    P.Reaction.ReactionChange.Insert(new P.Reaction.AccountReactionTime(who.accountId, new P.Torvel.SecondClock(1n))),
  )

async function join(groupId: P.Id.GroupId, owner: Person, member: Person, roleId = POSTER) {
  await owner.changeMember(groupId, member, invited(roleId))
  await member.changeMember(groupId, member, MemberChange.Accepted())
}

/**
 * Returns short names of the events since the last call. The response to the request arrives after all earlier events.
 */
async function heard(who: Person) {
  await who.call('GroupGetGroups', new P.Auth.EntryRequest(new P.Data.ValueIdSet(), who.requester))
  return who.client.events.splice(0).flatMap(event => {
    if (event.IsOfKind('Group') || event.IsOfKind('Account')) return event.value.changeKind?.is ?? '?'
    if (!event.IsOfKind('Notification')) return []
    const { kind, level } = event.value.notification
    return `${level?.is}: ${kind?.value.changeKind?.is}`
  })
}

test('sends every event in a group exactly once to each member', async () => {
  await Promise.all([ada, ben].map(heard))
  const groupId = await newGroup(ada)
  expect(await heard(ada)).toEqual(['GroupsInsert', 'Create'])

  await ada.changeMember(groupId, ben, invited(POSTER))
  expect(await heard(ben)).toEqual(['GroupsInsert', 'MemberInvited', 'App: MemberInvited'])
  const [group] = (
    await ben.call('GroupGetGroups', new P.Auth.EntryRequest(new P.Data.ValueIdSet([groupId]), ben.requester))
  ).values
  expect(group!.members!.get(ben.accountId)!.state!.is).toBe('Invited')

  await ben.changeMember(groupId, ben, MemberChange.Accepted())
  expect(await heard(ada)).toEqual(['MemberInvited', 'MemberAccepted', 'App: MemberAccepted'])
  await heard(ben)

  await write(ada, groupId)
  await write(ben, groupId, text('Hi'))
  await ben.changeMessage(groupId, 1, MessageChange.Element(text('Hi there')))
  await ben.changeMessage(groupId, 0, reacted(ben))
  await ada.changeMessage(groupId, 0, MessageChange.State(P.Common.State.Inactive()))
  const all = [
    'ChatMessageCreate',
    'ChatMessageCreate',
    'ChatMessageElement',
    'ChatMessageReactionInsert',
    'ChatMessageState',
  ]
  expect((await heard(ada)).filter(line => !line.includes(':'))).toEqual(all)
  expect(await heard(ben)).toEqual([all[0], 'Device: ChatMessageCreate', ...all.slice(1)])

  const [first, second] = await getMessages(ben, groupId)
  expect(first).toMatchObject({ id: { value: 0 }, accountId: ada.accountId, state: P.Common.State.Inactive() })
  expect(first!.element).toEqual(NO_TEXT)
  expect(second).toMatchObject({ id: { value: 1 }, accountId: ben.accountId, element: text('Hi there') })
  expect(second!.edits!.values).toHaveLength(1)

  await ben.changeMember(groupId, ben, MemberChange.Left())
  expect(await heard(ben)).toEqual(['MemberLeft', 'GroupsRemove'])
  await expect(getMessages(ben, groupId)).rejects.toMatchObject({ value: { value: 'You are not in this group.' } })
})

test('keeps the order of messages when the clock is set back', async () => {
  const groupId = await newGroup(ada)
  await write(ada, groupId)
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 3_600_000)
  await write(ada, groupId)
  clock.mockRestore()
  const [first, second] = await getMessages(ada, groupId)
  expect(second!.created).toEqual(first!.created)
})

test('deletes a group with its contents when the last members leave, even if two leave at once', async () => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben, OWNER)
  await ada.changeMember(groupId, cyd, invited(POSTER))
  await write(ada, groupId)
  const creator = P.Auth.Creator.GroupId(groupId)
  const picture = server.data.transaction(() =>
    addPicture(
      callContext(server.data, ada.accountId.value, '0'),
      P.Auth.Creator.AccountId(ada.accountId),
      'Us',
      '<svg/>',
    ),
  )
  await changeGroup(ada, groupId, GroupChange.Profile(P.Group.ProfileChange.Picture(picture)))
  const wallet = P.Commerce.WalletChange.Create(new P.Commerce.Wallet({ creator }))
  await ada.call('CommerceChangeWallet', new P.Commerce.ChangeWalletInput({ change: wallet }))
  const remains = () => [
    server.data.messages.values({ start: [groupId.value], end: [groupId.value + 1] }).length,
    server.data.wallets.values().filter(owned => isSameOwner(owned.creator, creator)).length,
    server.data.pictures.get(picture.value) ? 1 : 0,
  ]
  expect(remains()).toEqual([1, 1, 1])
  await heard(cyd)

  await Promise.all([ada, ben].map(who => who.changeMember(groupId, who, MemberChange.Left())))
  expect(remains()).toEqual([0, 0, 0])
  expect(await heard(cyd)).toEqual(['MemberLeft', 'MemberRemoved', 'GroupsRemove', 'App: GroupsRemove'])
  await expect(cyd.changeMember(groupId, cyd, MemberChange.Accepted())).rejects.toBeInstanceOf(P.Error.Error)
  for (const who of [ada, ben, cyd]) {
    await who.boot()
    expect(who.baseline.groups!.values.map(({ id }) => id)).not.toContainEqual(groupId)
  }
  // The group's name is kept, since old notifications refer to it.
  const profiles = await cyd.call('GroupGetProfiles', Boundary.At(groupId))
  expect(profiles.get(groupId)).toEqual(new P.Group.Profile({ name: new P.Common.Name('Chess') }))
})

test('rejects pictures of other accounts, since they would be deleted with the group', async () => {
  const creator = P.Auth.Creator.AccountId(ben.accountId)
  const picture = server.data.transaction(() =>
    addPicture(callContext(server.data, ben.accountId.value, '0'), creator, 'Me', '<svg/>'),
  )
  const groupId = await newGroup(ada)
  const change = GroupChange.Profile(P.Group.ProfileChange.Picture(picture))
  await expect(changeGroup(ada, groupId, change)).rejects.toBeInstanceOf(P.Error.Error)
  const profile = new P.Group.Profile({ name: new P.Common.Name('Chess'), cover: picture })
  const roles = new P.Group.Roles([[new P.Id.RoleId(OWNER), role('Owner', P.Permission.GroupPermissions.All())]])
  const created = GroupChange.Create(new P.Group.Group({ profile, roles }))
  await expect(changeGroup(ada, undefined, created)).rejects.toBeInstanceOf(P.Error.Error)
})

test('hides the text of a deleted message from everybody except its author until it is restored', async () => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben)
  const seen = async (who: Person) => (await getMessages(who, groupId))[0]!.element
  const change = (who: Person, state: P.Common.State) => who.changeMessage(groupId, 0, MessageChange.State(state))
  const { Active, Inactive } = P.Common.State
  await write(ben, groupId)
  await change(ben, Inactive())
  expect([await seen(ben), await seen(ada)]).toEqual([text('Hello'), NO_TEXT])
  await heard(ada)
  await change(ben, Active())
  expect(await seen(ada)).toEqual(text('Hello'))
  expect(await heard(ada)).toEqual(['ChatMessageElement', 'ChatMessageState'])

  // The author can't restore a message that a moderator has deleted, whether the author deleted it before or after.
  await change(ben, Inactive())
  await change(ada, Inactive())
  await change(ben, Inactive())
  await expect(change(ben, Active())).rejects.toMatchObject({ value: { value: expect.stringMatching(NOT_ALLOWED) } })
  await change(ada, Active())
  await change(ben, Inactive())
  await change(ben, Active())
  expect(await seen(ada)).toEqual(text('Hello'))
})

test('counts a repeated reaction once, with the server’s time', async () => {
  const groupId = await newGroup(ada)
  await write(ada, groupId)
  await ada.changeMessage(groupId, 0, reacted(ada))
  await ada.changeMessage(groupId, 0, reacted(ada))
  const [times] = [...(await getMessages(ada, groupId))[0]!.reactions!.values()]
  expect(times!.size).toBe(1)
  expect(times!.get(ada.accountId)!.value).toBeGreaterThan(1_000_000n)

  await ada.changeMessage(groupId, 0, reaction(P.Reaction.ReactionChange.Remove(ada.accountId)))
  expect((await getMessages(ada, groupId))[0]!.reactions!.size).toBe(0)
})

test('sends no event if a change has no effect', async () => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben)
  await write(ben, groupId)
  await heard(ben)
  const saveAll = async () => {
    await ada.changeMessage(groupId, 0, reacted(ada))
    await ada.changeMessage(groupId, 0, MessageChange.Element(text('Hi')))
    await changeGroup(ada, groupId, renamed)
    return heard(ben)
  }
  const changes = ['ChatMessageReactionInsert', 'ChatMessageElement', 'ProfileName']
  expect(await saveAll()).toEqual(expect.arrayContaining(changes))
  expect(await saveAll()).toEqual([])
})

test('lets members change their own messages with any role, and other messages only with permission', async () => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben)
  await write(ben, groupId)
  await ada.changeMember(groupId, ben, MemberChange.Role(new P.Id.RoleId(READER)))
  await expect(write(ben, groupId)).rejects.toBeInstanceOf(P.Error.Error)
  await ben.changeMessage(groupId, 0, MessageChange.Element(text('Mine')))
  await ada.changeMessage(groupId, 0, MessageChange.Element(text('Tidied')))
  const [message] = await getMessages(ben, groupId)
  expect(message).toMatchObject({ accountId: ben.accountId, element: text('Tidied') })
  expect(message!.edits!.values.map(edit => edit.accountId)).toEqual([ben.accountId, ada.accountId])
})

test('returns pages of messages, sorted by ID', async () => {
  const groupId = await newGroup(ada)
  await newGroup(ada).then(next => write(ada, next))
  for (let id = 0; id < 6; id++) await write(ada, groupId)
  const ids = async (boundary: P.Data.Boundary) =>
    (await getMessages(ada, groupId, boundary)).map(message => message.id!.value)
  const range = (from: number, to: number) =>
    Boundary.Range(new P.Data.Range(new P.Data.Start(from), new P.Data.End(to)))
  expect(await ids(Boundary.Last(new P.Data.Count(2)))).toEqual([4, 5])
  expect(await ids(range(1, 3))).toEqual([1, 2])
  expect(await ids(range(5, 55))).toEqual([5])
  expect(await ids(Boundary.Random(new P.Data.ValueIdList([3, 0, 9].map(id => new P.Data.ValueId(id)))))).toEqual([
    0, 3,
  ])
})

test('notifies members without preferences only of mentions, and never of messages from blocked accounts', async () => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben)
  const changeAccount = (change: P.Account.AccountChange) =>
    ben.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: ben.accountId, change }))
  const none = P.Account.GroupsChange.NotificationPreferences(new P.Account.GroupNotificationPreferences())
  await changeAccount(P.Account.AccountChange.Groups(new P.Account.GroupsEvent(groupId, none)))
  const block = (entry: P.Common.EntryChange) =>
    changeAccount(P.Account.AccountChange.Blocked(P.Account.BlockedChange.AccountIds(entry)))
  const mention = P.Display.ElementKind.Mention(
    new P.Display.Mention({ typeId: new P.Torvel.TypeId(1262), entityId: ben.accountId }),
  )
  await heard(ben)

  await write(ada, groupId)
  expect(await heard(ben)).toEqual(['ChatMessageCreate'])
  await write(ada, groupId, text('Look, ', mention))
  expect(await heard(ben)).toEqual(['ChatMessageCreate', 'App: ChatMessageCreate'])

  await block(P.Common.EntryChange.Insert(ada.accountId))
  await heard(ben)
  await write(ada, groupId, text('Look, ', mention))
  expect(await heard(ben)).toEqual(['ChatMessageCreate'])
  const another = await newGroup(ada)
  await expect(ada.changeMember(another, ben, invited(POSTER))).rejects.toMatchObject({
    is: 'Message',
  })
  await block(P.Common.EntryChange.Remove(ada.accountId))
})

/** Returns a text with this many levels. */
function deep(levels: number) {
  let element = text('Deep')
  for (let level = 2; level < levels; level++)
    element = new P.Display.Element({ kind: P.Display.ElementKind.Bold(new P.Display.Elements([element])) })
  return element
}

test('reads the most deeply nested text that is allowed within a baseline', async () => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben)
  await write(ada, groupId, deep(100))
  await ben.boot()
  const unread = ben.baseline.unreadNotifications!.get(ben.accountId)!.values
  expect(unread.at(-1)).toMatchObject({ kind: { value: { changeKind: { is: 'ChatMessageCreate' }, groupId } } })
})

test('gives a new role the lowest free ID, but never that of the owners', async () => {
  const groupId = await newGroup(ada)
  const { change } = await changeRole(ada, groupId, 0, RoleChange.Create(role('Coach')))
  expect(change).toMatchObject({ is: 'Role', value: { roleId: { value: 3 }, change: { value: { id: { value: 3 } } } } })

  const roles = new P.Group.Roles([0, 2 ** 32 - 1].map(id => [new P.Id.RoleId(id), role('Owner', all)]))
  const profile = new P.Group.Profile({ name: new P.Common.Name('Go') })
  const full = await changeGroup(ada, undefined, GroupChange.Create(new P.Group.Group({ profile, roles })))
  const next = await changeRole(ada, full.groupId!, 0, RoleChange.Create(role('Coach')))
  expect(next.change).toMatchObject({ value: { roleId: { value: 1 } } })
})

test('rejects changes of a deleted role until it is restored', async () => {
  const groupId = await newGroup(ada)
  const rename = () => changeRole(ada, groupId, READER, RoleChange.Name(new P.Common.Name('Guest')))
  await changeRole(ada, groupId, READER, RoleChange.State(P.Common.State.Inactive()))
  await expect(rename()).rejects.toMatchObject({ value: { value: 'This role has been deleted.' } })
  await changeRole(ada, groupId, READER, RoleChange.State(P.Common.State.Active()))
  await rename()
})

const all = P.Permission.GroupPermissions.All()
const only = (...names: Permission[]) =>
  P.Permission.GroupPermissions.Random(
    new P.Permission.GroupPermissionSet(names.map(name => P.Permission.GroupPermission[name]())),
  )

test('lets members grant only permissions that they have, but take away others', async () => {
  const groupId = await newGroup(ada)
  const [HELPER, WRITER] = [3, 4]
  const helper = only('MemberCreate', 'MemberEdit', 'RoleCreate', 'RoleEdit')
  await changeRole(ada, groupId, 0, RoleChange.Create(role('Helper', helper)))
  await changeRole(ada, groupId, 0, RoleChange.Create(role('Writer', only('ChatMessageCreate', 'MemberEdit'))))
  await join(groupId, ada, ben, HELPER)
  await join(groupId, ada, cyd, WRITER)

  const dee = await server.newPerson('Dee')
  const roleOf = (id: number) => MemberChange.Role(new P.Id.RoleId(id))
  const refused = [
    () => ben.changeMember(groupId, dee, invited(OWNER)),
    () => ben.changeMember(groupId, dee, invited(POSTER)),
    () => ben.changeMember(groupId, ben, roleOf(OWNER)),
    () => ben.changeMember(groupId, cyd, roleOf(OWNER)),
    () => changeRole(ben, groupId, 0, RoleChange.Create(role('Mine', all))),
    () => changeRole(ben, groupId, HELPER, RoleChange.Permissions(all)),
    () => changeRole(ben, groupId, HELPER, RoleChange.Permissions(only('RoleEdit', 'ChatMessageCreate'))),
  ]
  const morePermissions = { value: { value: expect.stringContaining('more permissions') } }
  for (const attempt of refused) await expect(attempt(), String(attempt)).rejects.toMatchObject(morePermissions)

  // Others may also get permissions to view, post and tag that Ben lacks, but Ben can't get them this way.
  const reader = only('LibraryView', 'TagEdit')
  await changeRole(ada, groupId, READER, RoleChange.Permissions(reader))
  await ben.changeMember(groupId, dee, invited(READER))
  const otherProfile = await ben.addProfile('Benjamin')
  for (const attempt of [
    () => ben.changeMember(groupId, ben, roleOf(READER)),
    () => ben.changeMember(groupId, otherProfile, invited(READER)),
    () => changeRole(ben, groupId, HELPER, RoleChange.Permissions(only('RoleEdit', 'LibraryView'))),
  ])
    await expect(attempt(), String(attempt)).rejects.toMatchObject(morePermissions)
  await changeRole(ben, groupId, 0, RoleChange.Create(role('Host', only('MemberCreate', 'LibraryView'))))
  await changeRole(ben, groupId, WRITER, RoleChange.Permissions(only('ChatMessageCreate', 'TagEdit')))
  await ben.changeMember(groupId, cyd, roleOf(POSTER))
  await ben.changeMember(groupId, cyd, roleOf(READER))
})

const NOT_ALLOWED = "Your role in this group doesn't allow this."
const inactive = P.Common.State.Inactive()
const nothing = P.Permission.GroupPermissions.Random(new P.Permission.GroupPermissionSet())
const renamed = GroupChange.Profile(P.Group.ProfileChange.Name(new P.Common.Name('Draughts')))

/** Ada is the owner of the group, Ben may write, and Cyd is invited. Ada wrote message 0. */
test.each<[string, string, (groupId: P.Id.GroupId) => Promise<unknown>]>([
  [
    'a group without a name',
    'A name is required',
    () => changeGroup(ada, undefined, GroupChange.Create(new P.Group.Group())),
  ],
  ['an unknown group', 'NotFound', () => write(ada, new P.Id.GroupId(99_999))],
  ['a profile change without permission', NOT_ALLOWED, id => changeGroup(ben, id, renamed)],
  ['a new role without permission', NOT_ALLOWED, id => changeRole(ben, id, 0, RoleChange.Create(role('Mine')))],
  ['a role change without permission', NOT_ALLOWED, id => changeRole(ben, id, POSTER, RoleChange.State(inactive))],
  ['an unknown role', 'NotFound', id => changeRole(ada, id, 9, RoleChange.State(inactive))],
  ['deactivating a used role', 'This role still', id => changeRole(ada, id, POSTER, RoleChange.State(inactive))],
  ['removing the owner’s rights', 'A group needs', id => changeRole(ada, id, OWNER, RoleChange.Permissions(nothing))],
  [
    'a change that only the server may make',
    'Usage',
    id => changeGroup(ada, id, GroupChange.Library(new P.Commerce.LibraryEvent())),
  ],
  ['inviting without permission', NOT_ALLOWED, id => ben.changeMember(id, ada, invited(READER))],
  ['inviting a member', 'already a member or invited', id => ada.changeMember(id, ben, invited(READER))],
  ['accepting for another account', 'Unauthorized', id => ada.changeMember(id, cyd, MemberChange.Accepted())],
  ['accepting twice', 'already been changed', id => ben.changeMember(id, ben, MemberChange.Accepted())],
  ['removing without permission', NOT_ALLOWED, id => ben.changeMember(id, ada, MemberChange.Removed())],
  ['promoting oneself', NOT_ALLOWED, id => ben.changeMember(id, ben, MemberChange.Role(new P.Id.RoleId(OWNER)))],
  ['an unknown role for a member', 'NotFound', id => ada.changeMember(id, ben, MemberChange.Role(new P.Id.RoleId(9)))],
  ['the last owner leaving', 'A group needs', id => ada.changeMember(id, ada, MemberChange.Left())],
  ['the last owner demoted', 'A group needs', id => ada.changeMember(id, ada, MemberChange.Role(new P.Id.RoleId(1)))],
  ['writing while only invited', 'Accept the invitation', id => write(cyd, id)],
  ['reacting while only invited', 'Accept the invitation', id => cyd.changeMessage(id, 0, reacted(cyd))],
  ['reacting for another account', 'Unauthorized', id => ben.changeMessage(id, 0, reacted(ada))],
  ['editing another’s message', NOT_ALLOWED, id => ben.changeMessage(id, 0, MessageChange.Element(text('!')))],
  ['deleting another’s message', NOT_ALLOWED, id => ben.changeMessage(id, 0, MessageChange.State(inactive))],
  ['an unknown message', 'NotFound', id => ben.changeMessage(id, 5, MessageChange.State(inactive))],
  ['a text of 101 levels', 'nested too deeply', id => write(ben, id, deep(101))],
  ['a text that is too long', 'too long', id => write(ben, id, text('x'.repeat(200_000)))],
  ['too many empty paragraphs', 'too long', id => write(ben, id, text('', ...Array(100_000).fill(emptyParagraph)))],
  [
    'too many accents across formats',
    'too many accents',
    id => write(ben, id, text(ACCENTS, P.Display.ElementKind.Underline(new P.Display.Elements([text(ACCENTS)])))),
  ],
  [
    'an unknown notification',
    'NotFound',
    () =>
      ben.call(
        'NotificationGetNotifications',
        new P.Notification.GetNotificationsInput({ boundary: Boundary.At(new P.Data.ValueId(99_999)) }),
      ),
  ],
])('rejects %s: %s', async (_, expected, attempt) => {
  const groupId = await newGroup(ada)
  await join(groupId, ada, ben)
  await ada.changeMember(groupId, cyd, invited(POSTER))
  await write(ada, groupId)
  const before = server.data.groups.get(groupId.value)
  const error = await attempt(groupId).then(
    () => 'accepted',
    (refused: P.Error.Error) => refused.Match({ Call: ({ status }) => status!.is, Message: ({ value }) => value }),
  )
  expect(error).toMatch(expected)
  expect(server.data.groups.get(groupId.value)).toEqual(before)
  expect(await getMessages(ada, groupId)).toHaveLength(1)
})
