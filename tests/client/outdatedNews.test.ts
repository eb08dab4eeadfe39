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
/** Ida is at the client and at another device. */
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

/** How something becomes news, and how that ends without a look at it. */
const story = <T>(name: string, begin: () => Promise<T>, end: (begun: T) => Promise<unknown>) =>
  [name, begin, end as (begun: unknown) => Promise<unknown>] as const
const settled = [
  story('a request that is withdrawn', request, () => befriend(jon, FriendChange.Cancelled())),
  story('a request that is declined', request, () => befriend(ida, FriendChange.Rejected(), jon)),
  story('an invitation that is accepted', invite, id => ida.changeMember(id, ida, Accepted())),
  story('an invitation that is declined', invite, id => ida.changeMember(id, ida, Declined())),
  story('an invitation that is withdrawn', invite, id => jon.changeMember(id, ida, Removed())),
  story('a message in a group that is left', writeInGroup, id => ida.changeMember(id, ida, Left())),
]
const deleted = story('a message that is deleted', writeInGroup, id =>
  jon.changeMessage(id, 0, P.Chat.MessageChange.State(P.Common.State.Inactive())),
)

test.each([...settled, deleted])('%s takes its badge along', async (_, begin, end) => {
  const begun = await begin()
  const news = unread().at(-1)
  await vi.waitFor(() => expect(inBadges()).toContain(news))
  await end(begun)
  await vi.waitFor(() => expect(unread()).not.toContain(news))
  expect(inBadges()).not.toContain(news)
})

test('a request to the other profile that is withdrawn takes its badge along', async () => {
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

test('what was settled while nobody was there has no badge at the next start', async () => {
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
