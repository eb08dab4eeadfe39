import * as P from '#protocol'
import { LocatedError, logWarning } from '../util/errors.ts'
import { routeBootEvent } from './bootEvents.ts'
import { connectionPhase, hasBooted, sessionIsBack } from './phase.ts'

/** A boot fails when the server says nothing for this long. */
export const BOOT_TIMEOUT = 5000
/** Boots that are asked for within this time are one. */
const BOOT_DELAY = 20
const PATIENCE = 10_000
/** How long, in milliseconds, a server may take to answer at all. */
const FIRST_PATIENCE = 15_000
/** The baseline of a large account arrives in one piece, of which nothing is seen while it crosses a slow line. */
const BASELINE_PATIENCE = 60_000

let waiting: { timer: ReturnType<typeof setTimeout>; settle: (() => void)[] } | null = null
/** Boots whose baseline has not come yet. */
const unfinished = new Map<() => void, P.Auth.Requester>()

/** Opens the boot stream. Done when everything about the signed-in user has arrived. */
export function boot(requester: P.Auth.Requester): Promise<void> {
  return new Promise((fulfil, fail) => {
    const replaced = waiting?.settle ?? []
    clearTimeout(waiting?.timer)
    const timer = setTimeout(() => {
      waiting = null
      openStream(requester)
        // Whoever asked for an earlier boot, in whose place this one came, goes on when it ends. Its failure is for the
        // last one to ask.
        .finally(() => {
          for (const settle of replaced) settle()
        })
        .then(fulfil, fail)
    }, BOOT_DELAY)
    waiting = { timer, settle: [...replaced, fulfil] }
  })
}

function openStream(requester: P.Auth.Requester) {
  return new Promise<void>((fulfil, fail) => {
    let timer: ReturnType<typeof setTimeout>
    const settleWith =
      <T extends unknown[]>(settle: (...outcome: T) => void) =>
      (...outcome: T) => {
        clearTimeout(timer)
        unfinished.delete(succeed)
        settle(...outcome)
      }
    const succeed = settleWith(fulfil)
    const end = settleWith(fail)
    const begun = performance.now()
    let patience = BOOT_TIMEOUT
    const wait = (ms: number) => {
      timer = setTimeout(() => {
        const left = Math.max(begun, P.lastHeard()) + patience - performance.now()
        // However patient a boot is, nothing is on its way once the connection is lost for good.
        const isLost = connectionPhase.value === 'gaveUp' && !P.isConnected()
        if (left > 0 && !isLost) wait(Math.min(left, BOOT_TIMEOUT))
        else end(new LocatedError('Streaming/boot', 'Boot took too long to respond.'))
      }, ms)
    }
    wait(BOOT_TIMEOUT)
    unfinished.set(succeed, requester)
    P.setPatience(FIRST_PATIENCE)
    // A server that answers the ping is there, and its baseline on its way.
    P.AccountPing(requester).then(() => {
      if (!unfinished.has(succeed)) return
      patience = BASELINE_PATIENCE
      P.setPatience(patience)
    }, logWarning)
    P.AggregateBoot(requester, result => {
      if (result.type === P.CallResultKind.Error) return end(result.error)
      const isBaseline = result.output.IsOfKind('Baseline')
      // The usual patience holds before the baseline is taken in, which makes the page ask for more.
      if (isBaseline) P.setPatience(PATIENCE)
      routeBootEvent(result.output, requester)
      if (isBaseline) baselineHasCome(requester)
    })
  })
}

/** Ends every boot of the same user: their streams may have gone with an older socket, or be slow. */
function baselineHasCome({ identity }: P.Auth.Requester) {
  hasBooted.value = true
  sessionIsBack()
  for (const [succeed, other] of unfinished)
    if (other.identity?.accountId?.value === identity?.accountId?.value) succeed()
}
