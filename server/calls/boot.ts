import * as P from '#protocol'
import { baseline } from '../baseline.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from './handler.ts'

export const bootCalls = {
  /** Returns only the first message. The stream that is then opened sends the events of other calls. */
  AggregateBoot({ token }, call) {
    const caller = call.caller()
    if (!token) throw refuse.unauthenticated('Not signed in')
    return P.Aggregate.BootEvent.Baseline(baseline(call, caller, token))
  },
} satisfies Partial<Handlers>
