import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { createGroup } from '../page/groupChat.ts'
import { closeClient, openClient, openClientOf } from './client.ts'
import { write } from './people.ts'

const { FriendChange, FriendId, InviteRole } = P.Account
const { Accepted, Declined, Invited, Left, Removed } = P.Group.MemberChange

let server: TestServer
let vault: Awaited<ReturnType<typeof openClient>>['vault']
/** The client's user, on another device. */
let ida: Person
let jon: Person
beforeAll(async () => {
  server = await startTestServer()
  ;({ elsewhere: ida, vault } = await openClientOf(server, 'Ida'))
  jon = await server.newPerson('Jon')
})
afterAll(async () => {
  closeClient()
  await server.close()
})

const befriend = (who: Person, change: P.Account.FriendChange, whom = ida) =>
  who.changeFriend(FriendId.AccountId(whom.accountId), change)
const request = () => befriend(jon, FriendChange.Invited(InviteRole.Sender()))
async function invite() {
  const groupId = await createGroup(jon)
  await jon.changeMember(groupId, ida, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  return groupId
}
async function writeInGroup() {
  const groupId = await invite()
  await ida.changeMember(groupId, ida, Accepted())
  await write(jon, groupId.value, 'Oops')
  return groupId
}

const unread = (accountId = ida.accountId.value) =>
  server.data.notifications
    .values({ start: [accountId, 0], end: [accountId, Infinity] })
    .flatMap(({ id, read }) => (read ? [] : id!.value))
const inBadges = () => {
  const { getNotification } = useNotificationStore()
  return unread().filter(id => getNotification(id)?.read === null)
}

/** A test case: `begin` causes a notification, and `end` makes it obsolete before the user has read it. */
const story = <T>(name: string, begin: () => Promise<T>, end: (begun: T) => Promise<unknown>) =>
  [name, begin, end as (begun: unknown) => Promise<unknown>] as const
const settled = [
  story('a withdrawn friend request', request, () => befriend(jon, FriendChange.Cancelled())),
  story('a declined friend request', request, () => befriend(ida, FriendChange.Rejected(), jon)),
  story('an accepted invitation', invite, id => ida.changeMember(id, ida, Accepted())),
  story('a declined invitation', invite, id => ida.changeMember(id, ida, Declined())),
  story('a withdrawn invitation', invite, id => jon.changeMember(id, ida, Removed())),
  story('a message in a group that the user left', writeInGroup, id => ida.changeMember(id, ida, Left())),
]
const deleted = story('a deleted message', writeInGroup, id =>
  jon.changeMessage(id, 0, P.Chat.MessageChange.State(P.Common.State.Inactive())),
)

test.each([...settled, deleted])('%s no longer has an unread notification', async (_, begin, end) => {
  const begun = await begin()
  const news = unread().at(-1)
  await vi.waitFor(() => expect(inBadges()).toContain(news))
  await end(begun)
  await vi.waitFor(() => expect(unread()).not.toContain(news))
  expect(inBadges()).not.toContain(news)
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
  const news: unknown[] = []
  for (const [, begin, end] of settled) {
    const begun = await begin()
    news.push(unread().at(-1))
    await end(begun)
  }
  await befriend(await server.newPerson('Kim'), FriendChange.Invited(InviteRole.Sender()))
  const standing = unread().at(-1)
  await openClient(server, { vault })
  await vi.waitFor(() => expect(unread().filter(id => news.includes(id))).toEqual([]))
  expect(inBadges()).toContain(standing)
})
