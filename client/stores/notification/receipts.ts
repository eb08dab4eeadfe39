import { isConnectionLoss } from '../../util/describeError.ts'
import { logError } from '../../util/errors.ts'

/** Delay before read receipts are sent together, in milliseconds. */
export const RECEIPT_DELAY = 100

/** Batches the read receipts of each account into one call. */
export function createReceiptBatcher(send: (ids: number[], accountId: number) => Promise<void>) {
  /** Notification IDs to send, keyed by account ID. */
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
      // Send the receipts again after a connection loss.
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
