import type { LocationQuery } from 'vue-router'
import * as P from '#protocol'

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** Whom a mailed link is for, and what proves it. Some mail programs encode the address twice. */
export const readMailedLink = (query: LocationQuery) => ({
  email: textOf(query.email).replaceAll('%40', '@'),
  token: textOf(query.token),
})

/** The account that has invited whoever opens the link. */
export function referrerOf({ friend }: LocationQuery) {
  const id = textOf(friend).trim()
  return /^\d+$/.test(id) ? new P.Id.AccountId(Number(id)) : undefined
}

/**
 * Leads on from a link that failed. Whoever has opened it twice, as by a double click, is signed in by the other page,
 * which only a new start of this one notices.
 */
export const startAtSignIn = () => location.assign('/signIn')
