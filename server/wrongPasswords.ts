import type { Data } from './data/data.ts'
import { refuse } from './refusal.ts'

const MINUTE = 60_000
const PER_MINUTE = 5

/**
 * Wrong passwords of the last minute. Those for unknown addresses count as well, so that the response doesn't reveal
 * which addresses have an account.
 */
const wrong = new WeakMap<Data, { address: string; time: number }[]>()

/** Throws if too many wrong passwords were tried for an address. */
export function checkAttempts(data: Data, address: string) {
  const recent = (wrong.get(data) ?? []).filter(({ time }) => time > Date.now() - MINUTE)
  wrong.set(data, recent)
  if (recent.filter(tried => tried.address === address).length >= PER_MINUTE)
    throw refuse.withUserMessage('Too many wrong passwords were tried for this address. Wait a minute, then try again.')
}

export const recordWrongPassword = (data: Data, address: string) => wrong.get(data)?.push({ address, time: Date.now() })
