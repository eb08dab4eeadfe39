import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useUnsavedEdits } from '#client/chat/unsavedEdits.ts'
import { GroupChatHandler } from '#client/chat/groupHandler.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useGroupStore } from '#client/stores/group.ts'
import type { CallName } from '#server/calls/handler.ts'
import { digestOf, Person, startTestServer, type TestServer } from '#server/testing.ts'
import { type FaultyProxy, startFaultyProxy } from '../page/faultyProxy.ts'
import { createGroup } from '../page/groupChat.ts'
import { closeClient, openClientOf } from './client.ts'
import { messageContent } from './messages.ts'

let server: TestServer
let proxy: FaultyProxy
beforeAll(async () => {
  server = await startTestServer({ faults: {} })
  proxy = await startFaultyProxy(server.port)
})
afterEach(() => {
  closeClient()
  proxy.resetFaults()
  server.faults.response = undefined
})
afterAll(async () => {
  await proxy.close()
  await server.close()
})

/** Makes the server execute the next call of this kind, and then close the connection without a response. */
function dropResponseOf(lost: CallName) {
  server.faults.response = call => {
    if (call !== lost) return
    server.faults.response = undefined
    return { drop: true, close: true }
  }
}
const { Public } = P.Common.Visibility
const { FriendChange, FriendId, InviteRole } = P.Account
const { MemberChange } = P.Group
const accounts = () => useAccountStore()
const groups = () => useGroupStore()
const me = () => accounts().activeAccount!
const namesOf = (things: Iterable<{ name: string }>) => Array.from(things, ({ name }) => name)

interface Case {
  call: CallName
  create(groupId: number): Promise<number>
  /** Returns the names of all existing items of this kind. */
  list(groupId: number): string[]
}
const creations: Record<string, Case> = {
  group: {
    call: 'GroupChangeGroup',
    create: () => groups().createGroup('New', Public(), ''),
    list: () => namesOf([...me().groupIds].map(id => groups().getGroupProfile(id)!)),
  },
  role: {
    call: 'GroupChangeGroup',
    create: groupId => groups().createRole(groupId, 'New'),
    list: groupId => namesOf(groups().getGroup(groupId)!.members.roles.values()),
  },
  profile: {
    call: 'AccountChangeAccount',
    create: () => accounts().createAccount('New', Public()),
    list: () => namesOf(accounts().myProfiles.values()),
  },
  'group list': {
    call: 'AccountChangeAccount',
    create: () => accounts().createGroupList('New', ''),
    list: () => namesOf(me().groupListsById.values()),
  },
}
const count = (names: string[]) => names.filter(name => name === 'New').length

test.each(Object.entries(creations))('creating a %s makes no duplicate if the response is lost', async (_, given) => {
  await openClientOf(server, 'Ann')
  const groupId = await groups().createGroup('Old', Public(), '')
  dropResponseOf(given.call)
  const id = await given.create(groupId)
  expect(count(given.list(groupId))).toBe(1)
  // A later call with the same name creates a second item.
  expect(await given.create(groupId)).not.toBe(id)
  await vi.waitFor(() => expect(count(given.list(groupId))).toBe(2))
})

test.each(['group', 'group list'])(
  'creating a %s succeeds when the response is lost and another profile becomes active',
  async kind => {
    await openClientOf(server, 'Mia')
    const [mine, other] = [me().id, await accounts().createAccount('Work', Public())]
    const { call, create, list } = creations[kind]!
    dropResponseOf(call)
    const creation = create(0)
    accounts().selectProfile({ accountId: other })
    expect(await creation).toBeGreaterThan(0)
    expect(list(0)).toEqual([])
    accounts().selectProfile({ accountId: mine })
    expect(list(0)).toEqual(['New'])
  },
)

/** Sends a request that never reaches the server, runs `whilePending`, and then cuts the connection. */
async function loseRequest(send: () => Promise<unknown>, whilePending?: () => Promise<unknown>) {
  proxy.stopDelivery()
  const response = send()
  response.catch(() => {})
  await whilePending?.()
  await new Promise(resolve => setTimeout(resolve, 50))
  proxy.disconnect()
  return response
}
const openClientThroughProxy = (name: string) =>
  openClientOf({ ...server, port: Number(new URL(proxy.address).port) }, name)

test('creating a group fails when the request is lost, and a retry finds the group if it exists by then', async () => {
  const { otherDevice } = await openClientThroughProxy('Bob')
  const create = () => groups().createGroup('New', Public(), '')
  await expect(loseRequest(create)).rejects.toBe(P.CONNECTION_CLOSED)
  expect(creations.group!.list(0)).toEqual([])
  const late = await createGroup(otherDevice, 'New')
  await vi.waitFor(() => expect(creations.group!.list(0)).toEqual(['New']))
  expect(await create()).toBe(late.value)
})

test('idempotent changes are sent again after a lost connection', async () => {
  const { otherDevice } = await openClientThroughProxy('Cleo')
  const name = P.Account.ProfileChange.Name(new P.Common.Name('Clio'))
  await loseRequest(() => accounts().updateProfile(name))
  expect(accounts().activeProfile!.name).toBe('Clio')

  dropResponseOf('AccountChangeEmail')
  await useAuthStore().changePassword('another horse')
  const changed = P.Account.SignInKind.Password(digestOf('another horse'))
  expect(await Person.signIn(await server.connect(), otherDevice.address, changed)).toBeTruthy()
})

test('the retry of a change does not overwrite a later change', async () => {
  await openClientThroughProxy('Moe')
  const rename = (name: string) => accounts().updateProfile(P.Account.ProfileChange.Name(new P.Common.Name(name)))
  proxy.faults.delay.toPage = 100
  const renamed = loseRequest(() => rename('Mo'))
  await vi.waitFor(() => expect(P.isConnected()).toBe(false), { interval: 5 })
  await Promise.all([renamed, rename('Moses')])
  expect(accounts().activeProfile!.name).toBe('Moses')
})

test('friend and member changes succeed when their response is lost, though the server refuses repeats', async () => {
  await openClientOf(server, 'Dan')
  const eve = await server.newPerson('Eve')
  const friend = FriendId.AccountId(eve.accountId)
  const steps: [P.Account.FriendChange, () => unknown, unknown][] = [
    [FriendChange.Invited(InviteRole.Sender()), () => [...me().outgoingInvites.profiles], [eve.accountId.value]],
    [FriendChange.Cancelled(), () => [...me().outgoingInvites.profiles], []],
  ]
  for (const [change, read, expected] of steps) {
    dropResponseOf('AccountChangeFriend')
    await accounts().updateFriendship(friend, change)
    expect(read()).toEqual(expected)
  }
  const groupId = await groups().createGroup('Old', Public(), '')
  const invited = MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) }))
  for (const [change, isThere] of [
    [invited, true],
    [MemberChange.Removed(), false],
  ] as const) {
    dropResponseOf('GroupChangeMember')
    await groups().updateMember(eve.accountId, groupId, change)
    expect(groups().getGroup(groupId)!.members.hasMember(eve.accountId)).toBe(isThere)
  }
})

test('a lost request fails with the reason when other users have changed the situation meanwhile', async () => {
  const { otherDevice: jan } = await openClientThroughProxy('Jan')
  const kim = await server.newPerson('Kim')
  const [toJan, toKim] = [jan, kim].map(({ accountId }) => FriendId.AccountId(accountId)) as [
    P.Account.FriendId,
    P.Account.FriendId,
  ]
  const invited = FriendChange.Invited(InviteRole.Sender())
  const refused = (text: string) => expect.objectContaining({ value: expect.objectContaining({ value: text }) })

  const ask = () => accounts().updateFriendship(toKim, invited)
  const asked = loseRequest(ask, () => kim.changeFriend(toJan, invited))
  await expect(asked).rejects.toEqual(refused('This account has already sent you a friend request. You can accept it.'))
  const accept = () => accounts().updateFriendship(toKim, FriendChange.Accepted(P.Account.FriendAcceptance.Account()))
  const accepted = loseRequest(accept, () => kim.changeFriend(toJan, FriendChange.Cancelled()))
  await expect(accepted).rejects.toEqual(refused('This has already been changed or withdrawn.'))

  const groupId = await createGroup(kim)
  await kim.changeMember(groupId, jan, MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await vi.waitFor(() => expect(groups().getGroup(groupId)).not.toBeNull())
  const join = () => groups().updateMember(jan.accountId, groupId, MemberChange.Accepted())
  const joined = loseRequest(join, () => kim.changeMember(groupId, jan, MemberChange.Removed()))
  await expect(joined).rejects.toEqual(refused('You are not in this group.'))
})

test('an edited message stays edited, without an alert, when the response is lost', async () => {
  await openClientOf(server, 'Fay')
  const groupId = await groups().createGroup('Old', Public(), '')
  const chat = new GroupChatHandler(groups().getGroup(groupId)!)
  await chat.loadMessages()
  chat.setLoaded()
  await chat.sendMessage(messageContent('Before'))
  const [message] = chat.loadedMessages
  dropResponseOf('GroupChangeMessage')
  chat.editMessage(message!.id, messageContent('After'))
  const unsavedEdits = useUnsavedEdits(chat.identifier)
  expect(unsavedEdits.get(message!.id)?.text).toEqual(messageContent('After'))
  await vi.waitFor(() => expect(unsavedEdits.get(message!.id)).toBeNull())
  await chat.reloadMessages([message!.id])
  expect(chat.getMessage(message!.id)!.element.plainText).toBe('After')
  expect(useAlertStore().alerts).toEqual([])
})

test('a change is retried as the profile that made it, even if another one is active by then', async () => {
  await openClientThroughProxy('Lea')
  const other = await accounts().createAccount('Work', Public())
  const groupId = await groups().createGroup('Old', Public(), '')
  const chat = new GroupChatHandler(groups().getGroup(groupId)!)
  await chat.sendMessage(messageContent('Before'))
  const name = P.Group.ProfileChange.Name(new P.Common.Name('New'))
  const change = () =>
    Promise.all([
      groups().updateGroup(groupId, P.Group.GroupChange.Profile(name)),
      chat.updateMessage(0, P.Chat.MessageChange.Element(messageContent('After'))),
    ])
  await loseRequest(change, async () => accounts().selectProfile({ accountId: other }))
  expect([groups().getGroupProfile(groupId)!.name, chat.getMessage(0)!.element.plainText]).toEqual(['New', 'After'])
})

test('read requests are repeated after each lost connection until the user signs out', async () => {
  await openClientOf(server, 'Gus')
  const [hal, ivy] = await Promise.all([server.newPerson('Hal'), server.newPerson('Ivy')])
  let losses = 3
  server.faults.response = call =>
    call === 'AccountGetProfiles' && losses-- > 0 ? { drop: true, close: true } : undefined
  expect((await accounts().requestProfile(hal.accountId))?.name).toBe('Hal')

  losses = Infinity
  const unread = expect(accounts().requestProfile(ivy.accountId)).rejects.toBe(P.CONNECTION_CLOSED)
  await useAuthStore().signOut()
  await unread
})
