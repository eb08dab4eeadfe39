import { CONNECTION_CLOSED } from '#protocol'
import { requester } from '../identity/requester.ts'
import { isConnectionLoss } from '../util/describeError.ts'

/** Maximum number of attempts for a change. */
const MAX_ATTEMPTS = 2
/**
 * Maximum age of a change for a retry, in milliseconds. Later, others may have changed the same data, and the user has
 * to decide again.
 */
const MAX_RETRY_AGE = 300_000

/** Callbacks for the end of an outage; called with false when the session has ended. */
const sessionWaiters = new Set<(isBack: boolean) => void>()
/** Whether changes are waiting for a retry. Later changes wait behind them, since an older one would overwrite them. */
let isOutage = false
export const waitForSession = () => new Promise<boolean>(settle => sessionWaiters.add(settle))
export function settleSessionWaiters(isBack: boolean) {
  isOutage = false
  for (const settle of sessionWaiters) settle(isBack)
  sessionWaiters.clear()
}

/**
 * Waits until the session is back and the stores are up to date. Throws the given error if it isn't a connection loss,
 * or if the session ends.
 */
async function waitForRecovery(failure: unknown) {
  if (!isConnectionLoss(failure)) throw failure
  isOutage = true
  if (!(await waitForSession())) throw failure
}

/** Makes a read-only call. Repeats it after each connection loss, until the user signs out. */
export async function read<Input, Output>(call: (input: Input) => Promise<Output>, input: Input): Promise<Output> {
  const isSignedIn = requester.value !== null
  for (;;) {
    try {
      return await call(input)
    } catch (failure) {
      if (!isConnectionLoss(failure)) throw failure
      await waitForSession()
      if (isSignedIn && !requester.value) throw failure
    }
  }
}

/**
 * Sends a change that may safely be applied twice, and retries it after an outage. If the server would refuse the
 * change a second time, pass `isDone`, which checks whether the first attempt was applied; the result is then
 * undefined.
 */
export async function sendWithRetry<T>(send: () => Promise<T>): Promise<T>
export async function sendWithRetry<T>(
  send: () => Promise<T>,
  isDone: () => boolean | Promise<boolean>,
): Promise<T | undefined>
export async function sendWithRetry<T>(send: () => Promise<T>, isDone?: () => boolean | Promise<boolean>) {
  const startedAt = Date.now()
  for (let attempts = 0; ;) {
    try {
      if (isOutage && !isDone) throw CONNECTION_CLOSED
      attempts++
      return await send()
    } catch (failure) {
      await waitForRecovery(failure)
      if (await isDone?.()) return undefined
      if (attempts === MAX_ATTEMPTS || Date.now() - startedAt > MAX_RETRY_AGE) throw failure
    }
  }
}

interface Named {
  readonly id: number
  readonly name: string
}
/** IDs that existed before a creation whose response was lost, keyed by the kind and name of the new entity. */
const idsBeforeCreation = new Map<string, Set<number>>()

/**
 * Creates an entity only once, even if the user has to try again, and returns its ID. If the response is lost, looks
 * for the new entity in the list. Never retries by itself, since the first request may still arrive late.
 */
export async function createOnce(
  kind: string,
  name: string,
  list: () => Iterable<Named>,
  create: () => Promise<number>,
): Promise<number> {
  const key = `${kind} ${name}`
  const before = idsBeforeCreation.get(key) ?? new Set(Array.from(list(), ({ id }) => id))
  const find = () => [...list()].find(created => created.name === name && !before.has(created.id))?.id
  const id =
    find() ??
    (await create().catch(async failure => {
      await waitForRecovery(failure)
      const created = find()
      if (created !== undefined) return created
      idsBeforeCreation.set(key, before)
      throw failure
    }))
  idsBeforeCreation.delete(key)
  return id
}

/** Releases all callers that wait for the previous session, before another one begins. */
export function cancelRetries() {
  settleSessionWaiters(false)
  idsBeforeCreation.clear()
}
