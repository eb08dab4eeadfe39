import * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { defaultAccountPreferences } from '../defaultPreferences.ts'
import { EXAMPLE } from '../seed/story/people.ts'

const { Account, EmailState } = P.Account

export const normalizeAddress = (address = '') => address.trim().toLowerCase()

/** Creates an e-mail record. `state` determines what is required before anybody can sign in with it. */
export function addEmail(data: Data, address: string, created: P.Torvel.SecondClock, state = EmailState.Active()) {
  const id = new P.Id.EmailId(data.nextId('email'))
  const email = new P.Account.Email({
    id,
    emailAddress: new P.Common.EmailAddress(normalizeAddress(address)),
    created,
    state,
    accountIds: new P.Id.AccountIds(),
  })
  data.emails.put(id.value, email)
  data.addresses.put(normalizeAddress(address), id.value)
  return email
}

/** Returns the IDs of all accounts of an e-mail record. */
export const accountIdsOf = (data: Data, emailId = 0) =>
  [...(data.emails.get(emailId)?.accountIds ?? [])].map(id => id.value)
export const accountsOf = (data: Data, emailId: number) => data.accounts.getAll(accountIdsOf(data, emailId))

/**
 * Returns the IDs of all accounts with the same owner. They share one page, so the owner sees the events of all of
 * them.
 */
export const accountIdsOfSameOwner = (data: Data, accountId: number) =>
  accountIdsOf(data, data.accounts.get(accountId)?.emailId?.value)

/** Returns the IDs of the accounts that can see the developer page. */
export const debugAccountIds = (data: Data) =>
  accountsOf(data, data.addresses.get(EXAMPLE) ?? 0).map(({ id }) => id!.value)

/** Returns whether an account was activated and is neither deleted nor about to be deleted. */
export const isActivated = (data: Data, { emailId }: P.Account.Account) =>
  !!emailId && !!data.emails.get(emailId.value)?.state?.IsOfKind('Active')

/** Returns whether an account has blocked another account or a group. */
export function hasBlocked({ blocked }: P.Account.Account, accountId = 0, groupId = 0) {
  return !!(
    blocked?.accountIds?.has(new P.Id.AccountId(accountId)) || blocked?.groupIds?.has(new P.Id.GroupId(groupId))
  )
}

/** Adds an account to an e-mail record. Its user has the same ID. */
export function addAccount(
  data: Data,
  email: P.Account.Email,
  created: P.Torvel.SecondClock,
  { name, visibility = P.Common.Visibility.Public() }: Pick<P.Account.Profile, 'name' | 'visibility'>,
) {
  const id = new P.Id.AccountId(data.nextId('account'))
  const userId = new P.Crypto.UserId(id.value)
  const account = new Account({
    id,
    userId,
    emailId: email.id,
    created,
    profile: new P.Account.Profile({
      name,
      visibility,
      kind: P.Account.ProfileKind.Personal(),
      state: P.Account.AccountState.Active(),
      status: P.Account.Status.Online(),
      lastSeen: created,
    }),
    friends: new P.Account.Friends(),
    groups: new P.Account.Groups(),
    groupLists: new P.Account.GroupLists(),
    groupListIdList: new P.Id.GroupListIdList(),
    notificationPreferences: defaultAccountPreferences(),
    recentEmojiIds: new P.Account.RecentEmojiIds(),
    blocked: new P.Account.Blocked(),
    creatables: new P.Creatable.Creatables(),
  })
  data.accounts.put(id.value, account)
  data.users.put(userId.value, new P.User.User({ id: userId }))
  email.accountIds = new P.Id.AccountIds([...(email.accountIds ?? []), id])
  email.defaultAccountId ??= id
  data.emails.put(email.id!.value, email)
  return account
}
