import * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { hasBlocked, accountIdsOfSameOwner } from './people.ts'

type State = { IsOfKind(kind: 'Active'): boolean }
const isActive = (entry?: { state?: State }) => !!entry?.state?.IsOfKind('Active')

/** Returns whether others see an account as offline even while its owner is connected. */
export const appearsOffline = ({ profile }: P.Account.Account) =>
  !!profile?.state?.IsOfKind('Deactivated') || !!profile?.status?.IsOfKind('Offline')

/**
 * Returns all accounts whose name and picture are visible to these accounts, and whether each is close: a friend, or a
 * member of the same group. Pending requests and invitations don't make an account close.
 */
export function relatedAccounts(data: Data, accountIds: Iterable<number>) {
  const related = new Map<number, boolean>()
  const add = (id: number, isClose: boolean) => related.set(id, isClose || !!related.get(id))
  for (const id of accountIds) {
    const { friends, groups } = data.accounts.get(id) ?? {}
    for (const [friendId, friend] of friends ?? [])
      if (friendId.IsOfKind('AccountId')) add(friendId.value.value, isActive(friend))
    for (const groupId of groups?.keys() ?? []) {
      const members = data.groups.get(groupId.value)?.members
      const hasJoined = isActive(members?.get(new P.Id.AccountId(id)))
      for (const [memberId, member] of members ?? []) add(memberId.value, hasJoined && isActive(member))
    }
  }
  return related
}

/** Returns the accounts that get the presence and the status of an account: all close ones that it hasn't blocked. */
export function presenceAudience(data: Data, account: P.Account.Account) {
  const blocked = new Set([...(account.blocked?.accountIds ?? [])].flatMap(id => accountIdsOfSameOwner(data, id.value)))
  const related = [...relatedAccounts(data, [account.id!.value])]
  return new Set(related.flatMap(([id, isClose]) => (isClose && !blocked.has(id) ? id : [])))
}

/** Returns functions that check what a user with these accounts may see of others, besides name and picture. */
export function visibilityFor(data: Data, own: number[], isClose = closeTo(data, own)) {
  const isOwn = (account: P.Account.Account) => own.includes(account.id!.value)
  const isBlockedBy = (account: P.Account.Account) => !isOwn(account) && own.some(viewer => hasBlocked(account, viewer))
  const isOpen = (account: P.Account.Account, toStrangers: boolean) =>
    isOwn(account) || (!!own.length && !isBlockedBy(account) && (toStrangers || isClose(account.id!.value)))
  return {
    isBlockedBy,
    /** Returns whether the user can find the account and read its status. */
    canSeeStatus: (account: P.Account.Account) => isOpen(account, !!account.profile?.visibility?.IsOfKind('Public')),
    /** Returns whether the user can see when the account is online. */
    canSeePresence: (account: P.Account.Account) =>
      isOpen(account, false) && (isOwn(account) || !appearsOffline(account)),
  }
}

/** Returns a function that checks whether an account is close. It reads the groups only when it is first called. */
function closeTo(data: Data, own: number[]) {
  let related: Map<number, boolean> | undefined
  return (id: number) => {
    related ??= relatedAccounts(data, own)
    return !!related.get(id)
  }
}

/**
 * Returns the profiles of accounts. They contain the status only if the viewer can see it, and little more than
 * name and picture if the account has blocked the viewer.
 */
export function profilesOf(
  data: Data,
  accountIds: Iterable<number>,
  { isBlockedBy, canSeeStatus }: ReturnType<typeof visibilityFor>,
) {
  const profiles = new P.Account.Profiles()
  for (const account of data.accounts.getAll(accountIds)) {
    const { profile } = account
    if (!profile) continue
    if (!canSeeStatus(account))
      for (const field of ['lastSeen', 'status', 'statusMessage'] as const) profile[field] = undefined
    if (isBlockedBy(account)) for (const field of ['cover', 'description', 'links'] as const) profile[field] = undefined
    profiles.add(account.id!, profile)
  }
  return profiles
}
