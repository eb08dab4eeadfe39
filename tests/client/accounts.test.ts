import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf } from './client.ts'

const { Accepted, Invited, Unfriended } = P.Account.FriendChange
const acceptance = P.Account.FriendAcceptance.Account()

let server: TestServer
let friend: Person
beforeAll(async () => {
  server = await startTestServer()
  friend = await server.newPerson('Bruno')
  await openClientOf(server, 'Ada')
})
afterAll(async () => {
  closeClient()
  await server.close()
})

const change = (friendId: P.Id.AccountId, to: P.Account.FriendChange) =>
  friend.changeFriend(P.Account.FriendId.AccountId(friendId), to)

test('two accounts are friends as soon as either one accepts the request', async () => {
  const accounts = useAccountStore()
  const me = accounts.activeAccount!
  const friendId = P.Account.FriendId.AccountId(friend.accountId)
  const isFriend = () => me.isFriendOf(friend.accountId)

  await change(me.torvelId, Invited(P.Account.InviteRole.Sender()))
  await vi.waitFor(() => expect([...me.friendRequests]).toEqual([friend.accountId.value]))
  await accounts.updateFriendship(friendId, Accepted(acceptance))
  expect([isFriend(), me.friendRequests.size]).toEqual([true, 0])
  await vi.waitFor(() => expect(accounts.getProfile(friend.accountId)).toMatchObject({ name: 'Bruno' }))

  await change(me.torvelId, Unfriended())
  await vi.waitFor(() => expect(isFriend()).toBe(false))

  await accounts.updateFriendship(friendId, Invited(P.Account.InviteRole.Sender()))
  expect([...me.outgoingInvites.profiles]).toEqual([friend.accountId.value])
  await change(me.torvelId, Accepted(acceptance))
  await vi.waitFor(() => expect([isFriend(), me.outgoingInvites.profiles.size]).toEqual([true, 0]))
})

test('parallel requests return the same profile, and search results are not stored', async () => {
  const accounts = useAccountStore()
  const stranger = await server.newPerson('Chloe')
  expect((await accounts.searchProfiles('chlo')).map(({ id, name }) => [id, name])).toEqual([
    [stranger.accountId.value, 'Chloe'],
  ])
  expect(accounts.getProfile(stranger.accountId)).toBeNull()
  const [one, other] = await Promise.all([1, 2].map(() => accounts.requestProfile(stranger.accountId)))
  expect(one?.name).toBe('Chloe')
  expect(other).toBe(one)
  expect(await accounts.requestProfile(4_000_000)).toBeNull()
})

test('profile changes apply to the selected account', async () => {
  const accounts = useAccountStore()
  const first = accounts.activeAccountId!
  const second = await accounts.createAccount('Ada at work', P.Common.Visibility.Private())
  expect([accounts.activeAccountId, [...accounts.myProfiles.keys()]]).toEqual([first, [first, second]])

  accounts.selectProfile(accounts.getProfile(second)!)
  await accounts.updateProfile(P.Account.ProfileChange.StatusMessage(new P.Common.StatusMessage('Busy')))
  expect([accounts.activeProfile, accounts.getProfile(first)]).toMatchObject([
    { name: 'Ada at work', statusMessage: 'Busy' },
    { name: 'Ada', statusMessage: '' },
  ])
  accounts.selectProfile({ accountId: first })
})

test('accounts are added and removed with their links to the signed-in email address', async () => {
  const accounts = useAccountStore()
  const { emailId } = useAuthStore().requester!.identity
  const own = [...accounts.accounts.keys()]
  const remove = P.Account.EmailChange.AccountIds(P.Common.EntryChange.Remove(new P.Data.ValueId(own[1]!)))
  const insert = P.Account.EmailChange.AccountIds(P.Common.EntryChange.Insert(new P.Data.ValueId(own[1]!)))

  await accounts.applyEmailChange(emailId.value + 1, remove)
  expect(accounts.myAccounts.size).toBe(2)
  await accounts.applyEmailChange(emailId, remove)
  expect([accounts.myAccounts.size, accounts.myProfiles.size]).toEqual([1, 2])
  await accounts.applyEmailChange(emailId, insert)
  expect([...accounts.myAccounts.keys()]).toEqual(own)
})

test('changing or selecting a profile fails when nobody is signed in', async () => {
  const accounts = useAccountStore()
  const auth = useAuthStore()
  const { requester } = auth
  auth.requester = null
  const name = P.Account.ProfileChange.Name(new P.Common.Name('Nobody'))
  await expect(accounts.updateProfile(name)).rejects.toThrow('Could not determine the account to update.')
  expect(() => accounts.selectProfile({ accountId: 1 })).toThrow('user appears to be unauthenticated.')
  auth.requester = requester
})
