import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import type { Data } from '../data/data.ts'

const MINUTE = 60

/** Converts a time to seconds since the epoch. `3 09:41` is three days ago at that time; `25` is 25 minutes ago. */
export function timeOf(when: string) {
  const [days, clock] = when.split(' ')
  if (!clock) return Math.floor(Date.now() / 1000) - Number(days) * MINUTE
  const [hours, minutes] = clock.split(':').map(Number)
  const time = new Date()
  time.setDate(time.getDate() - Number(days))
  return Math.floor(time.setHours(hours!, minutes!, 0, 0) / 1000)
}

/**
 * Returns the context for a call that an account makes at a given time. It sends no events, since no client is
 * connected yet.
 */
export function callContext(data: Data, accountId: number, when: string): Call {
  const emailId = data.accounts.get(accountId)!.emailId!.value
  return {
    data,
    caller: () => ({ accountId, emailId, deviceId: 0 }),
    now: new P.Torvel.SecondClock(BigInt(timeOf(when))),
    isOnline: () => false,
    setCaller() {},
    sendEvent() {},
    mail() {},
    disconnectDevice() {},
  }
}
