import * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { hasBlocked, idsOfOwner } from './people.ts'

type State = { IsOfKind(kind: 'Active'): boolean }
const isActive = (entry?: { state?: State }) => !!entry?.state?.IsOfKind('Active')

/** Returns whether others see an account as offline even while its owner is connected. */
export const appearsOffline = ({ profile }: P.Account.Account) =>
  !!profile?.state?.IsOfKind('Deactivated') || !!profile?.status?.IsOfKind('Offline')

/**
 * Returns all accounts whose name and picture are visible to these accounts, and whether each is close: a friend, or a
 * member of the same group. Pending requests and invitations don't make an account close.
 */
export function acquaintances(data: Data, accountIds: Iterable<number>) {
  const known = new Map<number, boolean>()
  const meet = (id: number, isClose: boolean) => known.set(id, isClose || !!known.get(id))
  for (const id of accountIds) {
    const { friends, groups } = data.accounts.get(id) ?? {}
    for (const [friendId, friend] of friends ?? [])
      if (friendId.IsOfKind('AccountId')) meet(friendId.value.value, isActive(friend))
    for (const groupId of groups?.keys() ?? []) {
      const members = data.groups.get(groupId.value)?.members
      const hasJoined = isActive(members?.get(new P.Id.AccountId(id)))
      for (const [memberId, member] of members ?? []) meet(memberId.value, hasJoined && isActive(member))
    }
  }
  return known
}

/** Returns the accounts that get the presence and the status of an account: all close ones that it hasn't blocked. */
export function listeners(data: Data, account: P.Account.Account) {
  const blocked = new Set([...(account.blocked?.accountIds ?? [])].flatMap(id => idsOfOwner(data, id.value)))
  const known = [...acquaintances(data, [account.id!.value])]
  return new Set(known.flatMap(([id, isClose]) => (isClose && !blocked.has(id) ? id : [])))
}

/** Returns functions that check what a user with these accounts may see of others, besides name and picture. */
export function viewerWith(data: Data, own: number[], isClose = closeTo(data, own)) {
  const isOwn = (account: P.Account.Account) => own.includes(account.id!.value)
  const isBlockedBy = (account: P.Account.Account) => !isOwn(account) && own.some(viewer => hasBlocked(account, viewer))
  const isOpen = (account: P.Account.Account, toStrangers: boolean) =>
    isOwn(account) || (!!own.length && !isBlockedBy(account) && (toStrangers || isClose(account.id!.value)))
  return {
    isBlockedBy,
    /** Returns whether the user can find the account and read its status. */
    sees: (account: P.Account.Account) => isOpen(account, !!account.profile?.visibility?.IsOfKind('Public')),
    /** Returns whether the user can see when the account is online. */
    hears: (account: P.Account.Account) => isOpen(account, false) && (isOwn(account) || !appearsOffline(account)),
  }
}

/** Returns a function that checks whether an account is close. It reads the groups only when it is first called. */
function closeTo(data: Data, own: number[]) {
  let known: Map<number, boolean> | undefined
  return (id: number) => {
    known ??= acquaintances(data, own)
    return !!known.get(id)
  }
}

/**
 * Returns the profiles of accounts. They contain the status only if the viewer `sees` the account, and little more than
 * name and picture if the account has blocked the viewer.
 */
export function profilesOf(
  data: Data,
  accountIds: Iterable<number>,
  { isBlockedBy, sees }: ReturnType<typeof viewerWith>,
) {
  const profiles = new P.Account.Profiles()
  for (const account of data.accounts.getAll(accountIds)) {
    const { profile } = account
    if (!profile) continue
    if (!sees(account)) for (const field of ['lastSeen', 'status', 'statusMessage'] as const) profile[field] = undefined
    if (isBlockedBy(account)) for (const field of ['cover', 'description', 'links'] as const) profile[field] = undefined
    profiles.add(account.id!, profile)
  }
  return profiles
}
