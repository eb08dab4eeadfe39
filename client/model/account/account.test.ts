import { describe, expect, it, vi } from 'vitest'
import * as P from '#protocol'
import type { Qualified } from '../entity.ts'
import { Account } from './account.ts'

const { AccountChange, FriendChange, FriendId, FriendState, GroupsChange, InviteRole } = P.Account
const accountId = (id: number) => new P.Id.AccountId(id)
const groupId = (id: number) => new P.Id.GroupId(id)
const seconds = (at: number) => new P.Torvel.SecondClock(BigInt(at))
const text = (value: string) => new P.Common.Name(value)
const flag = (value: boolean) => new P.TorvelRuntime.TorvelBool(value)
const build = (fields: ConstructorParameters<typeof P.Account.Account>[0] = {}) =>
  new Account(new P.Account.Account({ ...fields, id: accountId(1) }) as Qualified<P.Account.Account, 'id'>, null)

const person = (id: number) => FriendId.AccountId(accountId(id))
const address = (value: string) => FriendId.EmailAddress(new P.Common.EmailAddress(value))
const [incoming, outgoing] = [FriendState.Invited(InviteRole.Receiver()), FriendState.Invited(InviteRole.Sender())]

/** Builds an account: 2 is a friend, 3 sent a request, 4 received one, 5 both, and x@y.z was invited. */
function withFriends() {
  const entries: [P.Account.FriendId, P.Account.FriendState, number?][] = [
    [person(2), FriendState.Active(), 60],
    [person(3), incoming],
    [person(4), outgoing],
    [person(5), incoming],
    [person(6), FriendState.Active()],
    [address('x@y.z'), incoming],
  ]
  const friends = entries.map(([id, state, created]): [P.Account.FriendId, P.Account.Friend] => [
    id,
    new P.Account.Friend({ state, created: created === undefined ? undefined : seconds(created) }),
  ])
  const account = build({ friends: new P.Account.Friends(friends) })
  account.outgoingInvites.profiles.add(5)
  return account
}
const friendships = ({ friends, friendRequests, outgoingInvites: { profiles, emailInvites } }: Account) =>
  [friends.keys(), friendRequests, profiles, emailInvites].map(ids => [...ids].join()).join(' | ')

describe('friendships', () => {
  it.each([
    ['no change', null, null, '2 | 3,5 | 4,5 | x@y.z'],
    [
      'an accepted request',
      person(3),
      FriendChange.Accepted(P.Account.FriendAcceptance.Account()),
      '2 | 5 | 4,5 | x@y.z',
    ],
    ['the rejection of a mutual request', person(5), FriendChange.Rejected(), '2 | 3 | 4,5 | x@y.z'],
    ['a rejected invitation', person(4), FriendChange.Rejected(), '2 | 3,5 | 5 | x@y.z'],
    ['a canceled invitation', person(5), FriendChange.Cancelled(), '2 | 3,5 | 4 | x@y.z'],
    ['the end of a friendship', person(2), FriendChange.Unfriended(), ' | 3,5 | 4,5 | x@y.z'],
    ['a new request', person(7), FriendChange.Invited(InviteRole.Receiver()), '2 | 3,5,7 | 4,5 | x@y.z'],
    ['a new invitation', person(7), FriendChange.Invited(InviteRole.Sender()), '2 | 3,5 | 4,5,7 | x@y.z'],
    ['a canceled email invitation', address('x@y.z'), FriendChange.Cancelled(), '2 | 3,5 | 4,5 | '],
    ['an email invitation', address('a@b.c'), FriendChange.Invited(InviteRole.Sender()), '2 | 3,5 | 4,5 | x@y.z,a@b.c'],
  ])('are correct after %s', (_, id, change, expected) => {
    const account = withFriends()
    if (id && change) account.applyChange(AccountChange.Friend(new P.Account.FriendEvent(id, change)))
    expect(friendships(account)).toBe(expected)
  })

  it.each([
    [FriendChange.Rejected(), 'An email address should not be able to reject a friend request.'],
    [FriendChange.Unfriended(), 'An email address should not be able to unfriend someone.'],
    [FriendChange.Invited(InviteRole.Receiver()), 'Invalid invited role.'],
  ])('refuse changes that are invalid for an email address: %#', (change, message) => {
    expect(() => build().applyFriendChange(address('x@y.z'), change)).toThrow(`[Account/applyFriendChange]: ${message}`)
  })

  it('ignore an email address that is listed as a friend, and log an error', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    const friend = new P.Account.Friend({ state: FriendState.Active(), created: seconds(1) })
    const account = build({ friends: new P.Account.Friends([[address('x@y.z'), friend]]) })
    expect([friendships(account), log.mock.calls.length]).toEqual([' |  |  | ', 1])
    log.mockRestore()
  })
})

it('adds and removes the settings of a group together with the group', () => {
  const account = build()
  const change = (id: number, value: P.Account.GroupsChange) =>
    account.applyChange(AccountChange.Groups(new P.Account.GroupsEvent(groupId(id), value)))
  const defaults = new P.Account.Defaults({ libraryId: new P.Id.LibraryId(7), walletId: new P.Id.WalletId(8) })
  change(3, GroupsChange.Insert(new P.Account.GroupPreferences({ favorite: flag(true), defaults })))
  change(2, GroupsChange.Insert(new P.Account.GroupPreferences()))
  change(1, GroupsChange.Favorite(flag(true)))
  change(2, GroupsChange.Favorite(flag(true)))
  expect([account.pinnedGroupIds, account.defaults.getGroupDefaultLibraryId(3)]).toEqual([[3, 2], 7])
  change(3, GroupsChange.Remove())
  const { defaults: held } = account
  expect([[...account.groupIds], held.getGroupDefaultLibraryId(3), held.getGroupDefaultWalletId(3)]).toEqual([
    [2],
    null,
    null,
  ])
})

it('returns only the group lists that the stored order contains, in that order', () => {
  const lists = [1, 2].map((id): [P.Id.GroupListId, P.Account.GroupList] => [
    new P.Id.GroupListId(id),
    new P.Account.GroupList({ name: text(`List ${id}`) }),
  ])
  const groupLists = new P.Account.GroupLists(lists)
  const order = (...ids: number[]) => new P.Id.GroupListIdList(ids.map(id => new P.Id.GroupListId(id)))
  const names = (account: Account) => account.groupLists.map(({ name }) => name)
  expect(build({ groupLists }).groupListsById.size).toBe(0)

  const account = build({ groupLists, groupListIdList: order(2, 9, 1) })
  const created = P.Account.GroupListChange.Create(new P.Account.GroupList({ name: text('New') }))
  account.applyChange(AccountChange.GroupList(new P.Account.GroupListEvent(new P.Id.GroupListId(3), created)))
  expect([names(account), account.getGroupList(3)?.name]).toEqual([['List 2', 'List 1'], 'New'])
  account.applyChange(AccountChange.GroupListIdList(order(3, 1)))
  expect(names(account)).toEqual(['New', 'List 1'])
})

it('creates a user with only an ID for an account without one', () => {
  const account = build()
  account.applyChange(AccountChange.UserId(new P.Crypto.UserId(5)))
  expect([account.user?.id?.value, account.identityRequester]).toEqual([5, null])
})
