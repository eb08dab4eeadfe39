import * as P from '#protocol'
import { LocatedError } from '../util/errors.ts'
import { routeBootEvent } from './bootEvents.ts'
import { hasBooted, sessionIsBack } from './phase.ts'

/** A boot fails when nothing arrives for this long. */
export const BOOT_TIMEOUT = 5000
/** Boots that are asked for within this time are one. */
const BOOT_DELAY = 20
/** The baseline of a large account arrives in one piece, which takes its time on a slow line. */
const [PATIENCE, BASELINE_PATIENCE] = [10_000, 15_000]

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
        // Who was replaced ends with the boot that came instead, and leaves its failure to whoever asked for it.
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
    const begun = Date.now()
    const wait = (ms: number) => {
      timer = setTimeout(() => {
        const left = Math.max(begun, P.lastHeard()) + BOOT_TIMEOUT - Date.now()
        if (left > 0) wait(left)
        else end(new LocatedError('Streaming/boot', 'Boot took too long to respond.'))
      }, ms)
    }
    wait(BOOT_TIMEOUT)
    unfinished.set(succeed, requester)
    P.setPatience(BASELINE_PATIENCE)
    P.AggregateBoot(requester, result => {
      if (result.type === P.CallResultKind.Error) return end(result.error)
      routeBootEvent(result.output, requester)
      if (result.output.IsOfKind('Baseline')) baselineHasCome(requester)
    })
  })
}

/** Ends every boot of the same user: their streams may have gone with an older socket, or be slow. */
function baselineHasCome({ identity }: P.Auth.Requester) {
  hasBooted.value = true
  P.setPatience(PATIENCE)
  sessionIsBack()
  for (const [succeed, other] of unfinished)
    if (other.identity?.accountId?.value === identity?.accountId?.value) succeed()
}
