import type { RootDatabase } from 'lmdb'

/**
 * Makes work throw if it returns a promise, as `put` does: its changes could be stored only after the caller has
 * continued.
 */
export const throwOnPromise =
  <R>(work: () => R) =>
  () => {
    const result = work()
    if (typeof (result as PromiseLike<unknown> | undefined)?.then !== 'function') return result
    throw new TypeError('A function that changes the data must not return a promise')
  }

/**
 * Returns a function that commits all changes from one turn of the event loop together, since waiting for the disk
 * takes longer than most changes. Each change still succeeds or fails as a whole, and their order is kept.
 */
export function batchTransactions(root: RootDatabase) {
  interface Change {
    make(): void
    settle(): void
    fail(error: unknown): void
  }
  let waiting: Change[] = []

  function commit() {
    const changes = waiting
    waiting = []
    try {
      root.transactionSync(() => {
        for (const { make } of changes) make()
      })
    } catch (error) {
      for (const { fail } of changes) fail(error)
      return
    }
    for (const { settle } of changes) settle()
  }

  return function batchedTransaction<R>(work: () => R) {
    return new Promise<R>((resolve, fail) => {
      let settle: () => void
      const make = () => {
        try {
          // This transaction is nested in the shared one and can be rolled back separately.
          const result = root.transactionSync(throwOnPromise(work))
          settle = () => resolve(result)
        } catch (error) {
          settle = () => fail(error)
        }
      }
      if (!waiting.length) setImmediate(commit)
      waiting.push({ make, settle: () => settle(), fail })
    })
  }
}
