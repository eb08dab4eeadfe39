import { isConnectionLoss } from '../../util/describeError.ts'
import { logError } from '../../util/errors.ts'

/** How long, in milliseconds, a receipt waits for others. */
export const RECEIPT_DELAY = 100

/** Collects what is seen at about the same time, so that one call tells of all. */
export function collectReceipts(send: (ids: number[], accountId: number) => Promise<void>) {
  /** By the account's id. */
  const due = new Map<number, Set<number>>()
  const underway = new Set<number>()
  let timer: ReturnType<typeof setTimeout> | undefined

  function add(accountId: number, ids: readonly number[]) {
    const fresh = ids.filter(id => !underway.has(id))
    if (!fresh.length) return
    due.set(accountId, new Set([...(due.get(accountId) ?? []), ...fresh]))
    sendSoon()
  }
  function sendSoon() {
    if (due.size) timer ??= setTimeout(sendAll, RECEIPT_DELAY)
  }
  function sendAll() {
    timer = undefined
    const all = [...due]
    due.clear()
    for (const [accountId, ids] of all) void sendOf(accountId, [...ids])
  }
  async function sendOf(accountId: number, ids: number[]) {
    for (const id of ids) underway.add(id)
    try {
      await send(ids, accountId)
    } catch (error) {
      logError(error)
      // What was seen stays seen.
      if (isConnectionLoss(error)) {
        due.set(accountId, new Set([...ids, ...(due.get(accountId) ?? [])]))
        sendSoon()
      }
    } finally {
      for (const id of ids) underway.delete(id)
    }
  }
  function clear() {
    clearTimeout(timer)
    timer = undefined
    due.clear()
  }
  return { add, clear }
}
