import type * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { LocatedError, logError } from '../../util/errors.ts'
import { applyChangeHandler, type ChangeHandlers, throwOnChange } from '../entity.ts'

/** An account's friends and its pending friend requests in both directions. */
interface Friends {
  friends: Map<number, Date>
  friendRequests: Set<number>
  outgoingInvites: { emailInvites: Set<string>; profiles: Set<number> }
}

/** Adds a friend or a friend request from the account's record. */
export function readFriend(account: Friends, friendId: P.Account.FriendId, { created, state }: P.Account.Friend) {
  if (!state) return
  const invited = state.IsOfKind('Invited') ? state.value : null
  friendId.Match({
    AccountId({ value: id }) {
      if (invited) accountHandlers.Invited({ account, id }, invited)
      else if (created) account.friends.set(id, dateOf(created)!)
    },
    EmailAddress({ value: address }) {
      if (invited) account.outgoingInvites.emailInvites.add(address)
      else logError(new LocatedError('Account/constructor', EMAIL_FRIEND))
    },
  })
}
const EMAIL_FRIEND = "Received an email address friend who's state is accepted."

export function applyFriendChange(account: Friends, friendId: P.Account.FriendId, change: P.Account.FriendChange) {
  friendId.Match({
    AccountId: ({ value: id }) => applyChangeHandler({ account, id }, accountHandlers, change),
    EmailAddress: ({ value: id }) => applyChangeHandler({ account, id }, emailHandlers, change),
  })
}

/** Whether a friendship is already in the state that a change leads to, even if the change was never applied. */
export function isFriendChangeApplied(account: Friends, friendId: P.Account.FriendId, change: P.Account.FriendChange) {
  const { friends, friendRequests, outgoingInvites } = account
  const { isFriend, hasSentRequest, hasReceivedRequest } = friendId.Match({
    AccountId: ({ value: id }) => ({
      isFriend: friends.has(id),
      hasSentRequest: outgoingInvites.profiles.has(id),
      hasReceivedRequest: friendRequests.has(id),
    }),
    EmailAddress: ({ value: address }) => ({
      isFriend: false,
      hasSentRequest: outgoingInvites.emailInvites.has(address.toLowerCase()),
      hasReceivedRequest: false,
    }),
  })
  if (change.IsOfKind('Accepted')) return isFriend
  return change.IsOfKind('Invited') ? isFriend || hasSentRequest : !isFriend && !hasSentRequest && !hasReceivedRequest
}

interface Friendship<Id> {
  account: Friends
  id: Id
}

const accountHandlers: ChangeHandlers<Friendship<number>, P.Account.FriendChange> = {
  Accepted: endRequest,
  Rejected: endRequest,
  Unfriended: ({ account, id }) => account.friends.delete(id),
  /** Sent to both accounts, so the request may be outgoing or incoming. */
  Cancelled({ account, id }) {
    if (!account.outgoingInvites.profiles.delete(id)) account.friendRequests.delete(id)
  },
  Invited: ({ account, id }, role) =>
    (role.is === 'Receiver' ? account.friendRequests : account.outgoingInvites.profiles).add(id),
}

function endRequest({ account, id }: Friendship<number>) {
  if (!account.friendRequests.delete(id)) account.outgoingInvites.profiles.delete(id)
}

const LOCATION = 'Account/applyFriendChange'
/** Handlers for people who were invited by email and have no account yet. */
const emailHandlers: ChangeHandlers<Friendship<string>, P.Account.FriendChange> = {
  Accepted: endInvitation,
  Cancelled: endInvitation,
  Invited({ account, id }, role) {
    if (role.is === 'Receiver') throw new LocatedError(LOCATION, 'Invalid invited role.')
    account.outgoingInvites.emailInvites.add(id)
  },
  Rejected: throwOnChange(LOCATION, 'An email address should not be able to reject a friend request.'),
  Unfriended: throwOnChange(LOCATION, 'An email address should not be able to unfriend someone.'),
}

function endInvitation({ account, id }: Friendship<string>) {
  account.outgoingInvites.emailInvites.delete(id)
}
