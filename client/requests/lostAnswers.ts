import { CONNECTION_CLOSED } from '#protocol'
import { requester } from '../identity/requester.ts'
import { isConnectionLoss } from '../util/describeError.ts'

/** A change is sent so often. */
const TRIES = 2
/** After so many ms, others may have changed the same thing, and its user decides anew. */
const STALE = 300_000

/** Who waits for the session to come back. False says that it has ended. */
const waiting = new Set<(isBack: boolean) => void>()
/** Whether changes wait to be sent again. Later ones follow them: an older one that came last would undo them. */
let isOutage = false
export const nextSession = () => new Promise<boolean>(hear => waiting.add(hear))
export function tellOfSession(isBack: boolean) {
  isOutage = false
  for (const hear of waiting) hear(isBack)
  waiting.clear()
}

/**
 * Waits until the stores hold again what the server has. A failure that says what became of the change is thrown on.
 */
async function outageAfter(failure: unknown) {
  if (!isConnectionLoss(failure)) throw failure
  isOutage = true
  if (!(await nextSession())) throw failure
}

/** Makes a call that changes nothing. When its answer is lost, it asks anew as often as it takes, until its user leaves. */
export async function read<Input, Output>(call: (input: Input) => Promise<Output>, input: Input): Promise<Output> {
  const isSignedIn = requester.value !== null
  for (;;) {
    try {
      return await call(input)
    } catch (failure) {
      if (!isConnectionLoss(failure)) throw failure
      await nextSession()
      if (isSignedIn && !requester.value) throw failure
    }
  }
}

/**
 * Sends a change that can be made twice. When its answer is lost, it is sent again once the session is back. For a
 * change that the server would refuse the second time, `isDone` tells whether the first one was made; then there is no
 * answer.
 */
export async function untilAnswered<T>(send: () => Promise<T>): Promise<T>
export async function untilAnswered<T>(
  send: () => Promise<T>,
  isDone: () => boolean | Promise<boolean>,
): Promise<T | undefined>
export async function untilAnswered<T>(send: () => Promise<T>, isDone?: () => boolean | Promise<boolean>) {
  const begun = Date.now()
  for (let sent = 0; ;) {
    try {
      if (isOutage && !isDone) throw CONNECTION_CLOSED
      sent++
      return await send()
    } catch (failure) {
      await outageAfter(failure)
      if (await isDone?.()) return undefined
      if (sent === TRIES || Date.now() - begun > STALE) throw failure
    }
  }
}

interface Named {
  readonly id: number
  readonly name: string
}
/** The ids that there were before a try whose answer is still missing, by what was to be created. */
const unanswered = new Map<string, Set<number>>()

/**
 * Creates one thing, however often its user has to try, and gives its id. When the answer is lost, the new one is looked
 * for among what there is. It is never sent again by itself: the first request may arrive late.
 */
export async function createOnce(
  kind: string,
  name: string,
  list: () => Iterable<Named>,
  create: () => Promise<number>,
): Promise<number> {
  const key = `${kind} ${name}`
  const before = unanswered.get(key) ?? new Set(Array.from(list(), ({ id }) => id))
  const find = () => [...list()].find(made => made.name === name && !before.has(made.id))?.id
  const id =
    find() ??
    (await create().catch(async failure => {
      await outageAfter(failure)
      const made = find()
      if (made !== undefined) return made
      unanswered.set(key, before)
      throw failure
    }))
  unanswered.delete(key)
  return id
}

/** Before another session: nobody waits any longer for what the last one asked. */
export function forgetAnswers() {
  tellOfSession(false)
  unanswered.clear()
}
