import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { createGroup } from '../page/groupChat.ts'
import { closeClient, openClient, openClientOf } from './client.ts'
import { sendMessageAs } from './messages.ts'

const { FriendChange, FriendId, InviteRole } = P.Account
const { Accepted, Declined, Invited, Left, Removed } = P.Group.MemberChange

let server: TestServer
let vault: Awaited<ReturnType<typeof openClient>>['vault']
/** The client's user, on another device. */
let ida: Person
let jon: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ otherDevice: ida, vault } = await openClientOf(server, 'Ida'))
  jon = await server.newPerson('Jon')
})
afterAll(async () => {
  closeClient()
  await server.close()
})

const changeFriend = (who: Person, change: P.Account.FriendChange, whom = ida) =>
  who.changeFriend(FriendId.AccountId(whom.accountId), change)
const requestFriendship = () => changeFriend(jon, FriendChange.Invited(InviteRole.Sender()))
async function invite() {
  const groupId = await createGroup(jon)
  await jon.changeMember(groupId, ida, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  return groupId
}
async function writeInGroup() {
  const groupId = await invite()
  await ida.changeMember(groupId, ida, Accepted())
  await sendMessageAs(jon, groupId.value, 'Oops')
  return groupId
}

const unread = (accountId = ida.accountId.value) =>
  server.data.notifications
    .values({ start: [accountId, 0], end: [accountId, Infinity] })
    .flatMap(({ id, read }) => (read ? [] : id!.value))
const unreadInClient = () => {
  const { getNotification } = useNotificationStore()
  return unread().filter(id => getNotification(id)?.read === null)
}

/** A test case: `begin` causes a notification, and `end` makes it obsolete before the user has read it. */
const testCase = <T>(name: string, begin: () => Promise<T>, end: (result: T) => Promise<unknown>) =>
  [name, begin, end as (result: unknown) => Promise<unknown>] as const
const obsoleteCases = [
  testCase('a withdrawn friend request', requestFriendship, () => changeFriend(jon, FriendChange.Cancelled())),
  testCase('a declined friend request', requestFriendship, () => changeFriend(ida, FriendChange.Rejected(), jon)),
  testCase('an accepted invitation', invite, id => ida.changeMember(id, ida, Accepted())),
  testCase('a declined invitation', invite, id => ida.changeMember(id, ida, Declined())),
  testCase('a withdrawn invitation', invite, id => jon.changeMember(id, ida, Removed())),
  testCase('a message in a group that the user left', writeInGroup, id => ida.changeMember(id, ida, Left())),
]
const deletedMessage = testCase('a deleted message', writeInGroup, id =>
  jon.changeMessage(id, 0, P.Chat.MessageChange.State(P.Common.State.Inactive())),
)

test.each([...obsoleteCases, deletedMessage])('%s no longer has an unread notification', async (_, begin, end) => {
  const result = await begin()
  const notificationId = unread().at(-1)
  await vi.waitFor(() => expect(unreadInClient()).toContain(notificationId))
  await end(result)
  await vi.waitFor(() => expect(unread()).not.toContain(notificationId))
  expect(unreadInClient()).not.toContain(notificationId)
})

test("a withdrawn friend request to the user's other profile no longer has an unread notification", async () => {
  const accounts = useAccountStore()
  const other = await accounts.createAccount('Ina', P.Common.Visibility.Private())
  const badge = useNotificationStore().getAccountNotificationAggregator(other)
  const friendId = FriendId.AccountId(new P.Id.AccountId(other))
  await jon.changeFriend(friendId, FriendChange.Invited(InviteRole.Sender()))
  await vi.waitFor(() => expect(badge.hasAnyNotifications).toBe(true))
  await jon.changeFriend(friendId, FriendChange.Cancelled())
  await vi.waitFor(() => expect(unread(other)).toEqual([]))
  expect(badge.hasAnyNotifications).toBe(false)
})

test('notifications that became obsolete while the client was closed are cleared at the next start', async () => {
  closeClient()
  const obsoleteIds: unknown[] = []
  for (const [, begin, end] of obsoleteCases) {
    const result = await begin()
    obsoleteIds.push(unread().at(-1))
    await end(result)
  }
  await changeFriend(await server.newPerson('Kim'), FriendChange.Invited(InviteRole.Sender()))
  const currentId = unread().at(-1)
  await openClient(server, { vault })
  await vi.waitFor(() => expect(unread().filter(id => obsoleteIds.includes(id))).toEqual([]))
  expect(unreadInClient()).toContain(currentId)
})
