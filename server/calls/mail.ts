import type * as P from '#protocol'
import type { Data } from '../data/data.ts'
import { normalizeAddress } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import type { Call } from './handler.ts'

const MAILS_PER_HOUR = 10

export function checkAddress(address = '') {
  const text = normalizeAddress(address)
  if (text.length > 254 || !/^[^\s@]+@[^\s@]+$/.test(text))
    throw refuse.withUserMessage('This is not a valid email address.')
  return text
}

export function findEmail(data: Data, address: string): P.Account.Email | undefined {
  const id = data.addresses.get(address)
  return id === undefined ? undefined : data.emails.get(id)
}

/** Returns an address within the page. */
export const link = (path: string, query: Record<string, string>) => `${path}?${new URLSearchParams(query)}`

/** Limits how many mails an address gets in an hour, so that strangers can't flood it. */
export function checkMailRate({ data }: Call, to: string) {
  const hourAgo = Date.now() - 3_600_000
  let count = 0
  for (const { value: mail } of data.mails.getRange({ reverse: true })) {
    if (mail.sent < hourAgo) break
    if (mail.to === to && ++count === MAILS_PER_HOUR)
      throw refuse.withUserMessage('Too many emails were sent to this address. Try again in an hour.')
  }
}
