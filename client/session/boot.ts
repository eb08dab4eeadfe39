import * as P from '#protocol'
import { LocatedError, logWarning } from '../util/errors.ts'
import { routeBootEvent } from './bootEvents.ts'
import { connectionPhase, hasBooted, onSessionRestored } from './phase.ts'

/** Time without data from the server after which a boot fails, in milliseconds. */
export const BOOT_TIMEOUT = 5000
/** Time within which boot requests are merged into one, in milliseconds. */
const BOOT_DELAY = 20
/** Usual time limit for a response, in milliseconds. */
const RESPONSE_TIMEOUT = 10_000
/** Time limit for the server's first response, in milliseconds. */
const FIRST_RESPONSE_TIMEOUT = 15_000
/**
 * Time limit for the baseline, in milliseconds. For a large account it is one long message, which shows no progress on
 * a slow connection.
 */
const BASELINE_TIMEOUT = 60_000

let waiting: { timer: ReturnType<typeof setTimeout>; settle: (() => void)[] } | null = null
/** Boots that are waiting for their baseline, keyed by the function that completes them. */
const pendingBoots = new Map<() => void, P.Auth.Requester>()

/** Opens the boot stream. Resolves when all data of the signed-in user has arrived. */
export function boot(requester: P.Auth.Requester): Promise<void> {
  return new Promise((fulfil, fail) => {
    const replaced = waiting?.settle ?? []
    clearTimeout(waiting?.timer)
    const timer = setTimeout(() => {
      waiting = null
      openStream(requester)
        // Earlier callers, whose boots this one replaced, continue when it ends. Only the last caller gets its error.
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
        pendingBoots.delete(succeed)
        settle(...outcome)
      }
    const succeed = settleWith(fulfil)
    const end = settleWith(fail)
    const begun = performance.now()
    let timeout = BOOT_TIMEOUT
    const wait = (ms: number) => {
      timer = setTimeout(() => {
        const left = Math.max(begun, P.lastReceivedAt()) + timeout - performance.now()
        // Stop waiting when the connection is lost for good, since no more data can arrive.
        const isLost = connectionPhase.value === 'retryingInBackground' && !P.isConnected()
        if (left > 0 && !isLost) wait(Math.min(left, BOOT_TIMEOUT))
        else end(new LocatedError('Streaming/boot', 'Boot took too long to respond.'))
      }, ms)
    }
    wait(BOOT_TIMEOUT)
    pendingBoots.set(succeed, requester)
    P.setResponseTimeout(FIRST_RESPONSE_TIMEOUT)
    // A response to the ping means that the server is up and the baseline will follow.
    P.AccountPing(requester).then(() => {
      if (!pendingBoots.has(succeed)) return
      timeout = BASELINE_TIMEOUT
      P.setResponseTimeout(timeout)
    }, logWarning)
    P.AggregateBoot(requester, result => {
      if (result.type === P.CallResultKind.Error) return end(result.error)
      const isBaseline = result.output.IsOfKind('Baseline')
      // Restore the usual time limit first, since applying the baseline sends more requests.
      if (isBaseline) P.setResponseTimeout(RESPONSE_TIMEOUT)
      routeBootEvent(result.output, requester)
      if (isBaseline) completeBoots(requester)
    })
  })
}

/** Completes all boots of the same user, since their streams may be slow or belong to a closed socket. */
function completeBoots({ identity }: P.Auth.Requester) {
  hasBooted.value = true
  onSessionRestored()
  for (const [succeed, other] of pendingBoots)
    if (other.identity?.accountId?.value === identity?.accountId?.value) succeed()
}
