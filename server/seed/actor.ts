import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import type { Data } from '../data/data.ts'

const MINUTE = 60

/** Seconds since the epoch for `3 09:41`, three days ago at that time, or for `25`, so many minutes ago. */
export function timeOf(when: string) {
  const [days, clock] = when.split(' ')
  if (!clock) return Math.floor(Date.now() / 1000) - Number(days) * MINUTE
  const [hours, minutes] = clock.split(':').map(Number)
  const time = new Date()
  time.setDate(time.getDate() - Number(days))
  return Math.floor(time.setHours(hours!, minutes!, 0, 0) / 1000)
}

/** A call as if this account made it then, for handlers to answer. Nobody is connected yet who could hear of it. */
export function actor(data: Data, accountId: number, when: string): Call {
  const emailId = data.accounts.get(accountId)!.emailId!.value
  return {
    data,
    caller: () => ({ accountId, emailId, deviceId: 0 }),
    now: new P.Torvel.SecondClock(BigInt(timeOf(when))),
    isOnline: () => false,
    signIn() {},
    tell() {},
    mail() {},
    release() {},
  }
}
