import type { Data } from './data/data.ts'
import { refuse } from './refusal.ts'

const MINUTE = 60_000
const PER_MINUTE = 5

/**
 * The wrong passwords of the last minute. Unknown addresses count as well: the answer tells nobody which ones have an
 * account.
 */
const wrong = new WeakMap<Data, { address: string; time: number }[]>()

/** Refuses an address for which too many wrong passwords were tried. */
export function checkTries(data: Data, address: string) {
  const recent = (wrong.get(data) ?? []).filter(({ time }) => time > Date.now() - MINUTE)
  wrong.set(data, recent)
  if (recent.filter(tried => tried.address === address).length >= PER_MINUTE)
    throw refuse.told('Too many wrong passwords were tried for this address. Wait a minute, then try again.')
}

export const countWrong = (data: Data, address: string) => wrong.get(data)?.push({ address, time: Date.now() })
