import * as P from '#protocol'
import { withVisibilityUpdates } from '../people/visibilityUpdates.ts'
import { notify } from '../notify.ts'
import { addEmail, hasBlocked, isActivated, normalizeAddress } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import { hashToken, newToken } from '../secrets.ts'
import { accountEvent } from './events.ts'
import type { Call, Handlers } from './handler.ts'
import { checkAddress, checkMailRate, findEmail, link } from './mail.ts'

const { AccountChange, Friend, FriendChange, FriendEvent, FriendId, FriendState, InviteRole } = P.Account

export const friendCalls = {
  AccountChangeFriend({ friendId, change }, call) {
    const account = call.data.accounts.get(call.caller().accountId)!
    if (!friendId || !change) throw refuse.usage('The friend id or the change is missing')
    if (change.IsOfKind('Invited') && !change.value.IsOfKind('Sender'))
      throw refuse.usage('An invitation must come from its sender')
    return friendId.Match({
      AccountId: ({ value: id }) => changeFriend(call, account, id, change),
      EmailAddress: ({ value: address }) => changeAddress(call, account, address, change),
    })
  },
} satisfies Partial<Handlers>

function changeFriend(call: Call, account: P.Account.Account, friendId: number, change: P.Account.FriendChange) {
  const friend = call.data.accounts.get(friendId)
  if (!friend) throw refuse.notFound('No such account')
  if (friend.id!.value === account.id!.value) throw refuse.usage('An account cannot be its own friend')
  const present = relation(account, friend)
  if (present !== requiredRelation[change.is])
    throw refuse.withUserMessage(
      (change.IsOfKind('Invited') && relationErrors[present]) || 'This has already been changed or withdrawn.',
    )
  if (change.IsOfKind('Invited') && !isActivated(call.data, friend))
    throw refuse.withUserMessage('This account is not active.')
  const joins = change.IsOfKind('Invited') || change.IsOfKind('Accepted')
  if (joins && hasBlocked(account, friendId))
    throw refuse.withUserMessage('You have blocked this account. Unblock it first.')
  if (joins && hasBlocked(friend, account.id!.value))
    throw refuse.withUserMessage("This account doesn't accept invitations from you.")
  return changeFriendship(call, account, friend, change)
}

type Relation = 'strangers' | 'friends' | 'Sender' | 'Receiver'
type ChangeName = P.Account.FriendChange['is']

/** The relation to the other account that each change requires. */
const requiredRelation: Record<ChangeName, Relation> = {
  Invited: 'strangers',
  Accepted: 'Receiver',
  Rejected: 'Receiver',
  Cancelled: 'Sender',
  Unfriended: 'friends',
}

/** Messages for requests to accounts that already have another relation. */
const relationErrors: Partial<Record<Relation, string>> = {
  friends: 'You are already friends.',
  Sender: 'You have already sent this account a friend request.',
  Receiver: 'This account has already sent you a friend request. You can accept it.',
}

const idOf = (account: P.Account.Account) => FriendId.AccountId(account.id!)

function relation(account: P.Account.Account, friend: P.Account.Account): Relation {
  const state = account.friends?.get(idOf(friend))?.state
  return state ? (state.IsOfKind('Invited') ? state.value.is : 'friends') : 'strangers'
}

/**
 * Changes both sides of a friendship on behalf of `account`, which may not be the caller. Sends each account the event
 * for its own side.
 */
function changeFriendship(
  call: Call,
  account: P.Account.Account,
  friend: P.Account.Account,
  change: P.Account.FriendChange,
) {
  const mirrored = change.IsOfKind('Invited') ? FriendChange.Invited(InviteRole.Receiver()) : change
  const [event, mirror] = withVisibilityUpdates(call, account.id!.value, [friend.id!.value], () => [
    changeSide(call, account, idOf(friend), change, account.id),
    changeSide(call, friend, idOf(account), mirrored, account.id),
  ])
  const kind = P.Notification.NotificationKind.AccountEvent(mirror)
  notify(call, [friend.id!.value], kind, change.IsOfKind('Invited') ? P.Account.NotificationLevel.App() : undefined)
  return event
}

function changeSide(
  call: Call,
  account: P.Account.Account,
  friendId: P.Account.FriendId,
  change: P.Account.FriendChange,
  initiator?: P.Id.AccountId,
) {
  const friends = (account.friends ??= new P.Account.Friends())
  friends.delete(friendId)
  const state = change.IsOfKind('Invited')
    ? FriendState.Invited(change.value)
    : change.IsOfKind('Accepted') && FriendState.Active()
  if (state) friends.add(friendId, new Friend({ created: call.now, state }))
  const id = account.id!.value
  call.data.accounts.put(id, account)
  const event = accountEvent(call, id, AccountChange.Friend(new FriendEvent(friendId, change)), initiator?.value)
  call.sendEvent([id], P.Aggregate.BootEvent.Account(event))
  return event
}

/** Invites an address that has no account yet, or cancels the invitation. */
function changeAddress(call: Call, account: P.Account.Account, typed: string, change: P.Account.FriendChange) {
  const { data } = call
  const address = checkAddress(typed)
  const friendId = FriendId.EmailAddress(new P.Common.EmailAddress(address))
  const isInvited = !!account.friends?.has(friendId)
  const accountId = account.id!.value
  const known = findEmail(data, address)

  if (change.IsOfKind('Cancelled')) {
    if (!isInvited) throw refuse.withUserMessage('The invitation to this address is no longer open.')
    const login = known && data.logins.get(known.id!.value)
    if (login) {
      const invitedBy = login.invitedBy?.filter(id => id !== accountId)
      data.logins.put(known.id!.value, { ...login, invitedBy })
    }
    return changeSide(call, account, friendId, change)
  }
  if (!change.IsOfKind('Invited'))
    throw refuse.usage('An email address can only be invited, or its invitation cancelled')
  if (isInvited) throw refuse.withUserMessage('You have already invited this address.')
  if (known && !known.state?.IsOfKind('Invited'))
    throw refuse.withUserMessage(
      'Someone with this address already has an account. Once it is active, you can find them by name.',
    )
  checkMailRate(call, address)

  const token = newToken()
  // Only the mail contains the token itself.
  const invited = P.Account.EmailState.Invited(new P.Auth.Token(''))
  const email = known ?? addEmail(data, address, call.now, invited)
  const { activateTokens = [], invitedBy = [] } = data.logins.get(email.id!.value) ?? {}
  data.logins.put(email.id!.value, {
    activateTokens: [...activateTokens, hashToken(token)],
    invitedBy: [...invitedBy, accountId],
  })
  const name = account.profile?.name?.value ?? 'Someone'
  call.mail({
    to: address,
    subject: `${name} invites you to Mirevo`,
    text: `${name} would like to be your friend. Open the link to create an account.`,
    link: link('/signUp', { email: address, token, friend: String(accountId) }),
  })
  return changeSide(call, account, friendId, change)
}

/**
 * Turns the invitations to a new account's address into friend requests. If the user signed up through the link of an
 * account that hasn't invited this address, sends that account a request. Removes other friends and sent requests that
 * remain from an earlier sign-up with this address.
 */
export function convertInvitations(
  call: Call,
  newcomer: P.Account.Account,
  address: string,
  invitedBy: number[],
  linkOwnerId = 0,
) {
  for (const id of [...(newcomer.friends?.keys() ?? [])]) {
    const friend = id.IsOfKind('AccountId') && call.data.accounts.get(id.value.value)
    if (!friend || friend.id!.value === linkOwnerId) continue
    const present = relation(newcomer, friend)
    if (present === 'Sender') changeFriendship(call, newcomer, friend, FriendChange.Cancelled())
    if (present === 'friends') changeFriendship(call, newcomer, friend, FriendChange.Unfriended())
  }
  const invite = FriendChange.Invited(InviteRole.Sender())
  const friendId = FriendId.EmailAddress(new P.Common.EmailAddress(normalizeAddress(address)))
  for (const id of invitedBy) {
    const friend = call.data.accounts.get(id)
    if (!friend) continue
    changeSide(call, friend, friendId, FriendChange.Cancelled())
    changeFriendship(call, friend, newcomer, invite)
  }
  const host = call.data.accounts.get(linkOwnerId)
  if (host && relation(newcomer, host) === 'strangers') changeFriendship(call, newcomer, host, invite)
}
