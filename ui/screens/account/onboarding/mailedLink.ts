import type { LocationQuery } from 'vue-router'
import * as P from '#protocol'

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** Returns the email address and token of an emailed link. Some email programs encode the address twice. */
export const readMailedLink = (query: LocationQuery) => ({
  email: textOf(query.email).replaceAll('%40', '@'),
  token: textOf(query.token),
})

/** Returns the ID of the account that sent the invitation. */
export function referrerOf({ friend }: LocationQuery) {
  const id = textOf(friend).trim()
  return /^\d+$/.test(id) ? new P.Id.AccountId(Number(id)) : undefined
}

/**
 * Opens the sign-in page after an emailed link failed. Reloads the app, since the user may have opened the link twice,
 * such as by a double click: then the other page has signed in, which only a reload detects.
 */
export const reloadAtSignIn = () => location.assign('/signIn')
