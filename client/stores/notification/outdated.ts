import type * as P from '#protocol'
import type { Account } from '../../model/account/account.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { useGroupStore } from '../group.ts'

/** Undefined while the group is on its way. */
const isInvitedTo = (groupId: AnyId, { id }: Account) =>
  useGroupStore().getGroup(groupId)?.members.getMember(id)?.isInvited

/** All that `isOutdated` depends on, for whoever watches it. */
export const openQuestions = (account: Account) => [
  ...account.friendRequests,
  ...Array.from(account.groupIds, groupId => isInvitedTo(groupId, account)),
]

/** Whether there is nothing left to see or to answer: a request was settled, an invitation answered, a group left. */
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
