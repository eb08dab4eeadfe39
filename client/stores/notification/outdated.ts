import type * as P from '#protocol'
import type { Account } from '../../model/account/account.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { useGroupStore } from '../group.ts'

/** Returns undefined while the group is loading. */
const isInvitedTo = (groupId: AnyId, { id }: Account) =>
  useGroupStore().getGroup(groupId)?.members.getMember(id)?.isInvited

/** Returns everything that the result of `isOutdated` depends on, for watchers. */
export const outdatedDependencies = (account: Account) => [
  ...account.friendRequests,
  ...Array.from(account.groupIds, groupId => isInvitedTo(groupId, account)),
]

/**
 * Whether a notification needs no attention any more, since the request or invitation was answered or the user left the
 * group.
 */
export const isOutdated = (kind: P.Notification.NotificationKind, account: Account): boolean =>
  kind.IsOfKind('AccountEvent')
    ? isOutdatedForAccount(kind.value.change, account)
    : isOutdatedInGroup(kind.value as P.Group.GroupEvent, account)

function isOutdatedForAccount(change: P.Account.AccountChange | undefined, account: Account) {
  if (change?.IsOfKind('Friend')) {
    const { friendId, change: step } = change.value
    const isRequest = step.IsOfKind('Invited') && step.value.is === 'Receiver'
    return isRequest && friendId.IsOfKind('AccountId') && !account.friendRequests.has(friendId.value.value)
  }
  return (
    !!change?.IsOfKind('Groups') && change.value.change.is === 'Insert' && isAnswered(change.value.groupId, account)
  )
}

function isOutdatedInGroup({ groupId, change }: P.Group.GroupEvent, account: Account) {
  if (!groupId) return false
  const isInvitation =
    change?.IsOfKind('Member') && change.value.change.is === 'Invited' && idValue(change.value.accountId) === account.id
  return isInvitation ? isAnswered(groupId, account) : !account.memberships.has(groupId.value)
}

const isAnswered = (groupId: P.Id.GroupId, account: Account) =>
  !account.memberships.has(groupId.value) || isInvitedTo(groupId, account) === false
