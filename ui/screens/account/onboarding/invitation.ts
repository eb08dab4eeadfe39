import type { LocationQuery } from 'vue-router'
import * as P from '#protocol'

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** What the link of an invitation says about the person who opens it. Some mail programs encode the address twice. */
export const readInvitation = (query: LocationQuery) => ({
  email: textOf(query.email).replaceAll('%40', '@'),
  token: textOf(query.token),
})

/** The account that has invited this person. */
export function referrerOf({ friend }: LocationQuery) {
  const id = textOf(friend).trim()
  return /^\d+$/.test(id) ? new P.Id.AccountId(Number(id)) : undefined
}
