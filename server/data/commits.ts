import type { RootDatabase } from 'lmdb'

/** Refuses work that returns a promise, as `put` does: the store would keep it only after whoever asked went on. */
export const atOnce =
  <R>(work: () => R) =>
  () => {
    const result = work()
    if (typeof (result as PromiseLike<unknown> | undefined)?.then !== 'function') return result
    throw new TypeError('A change of the data returns no promise')
  }

/**
 * Waiting for the disk takes longer than most changes: all that arrive in one turn of the event loop wait for it once.
 * Each is still made whole or not at all, in the order in which they came.
 */
export function sharedCommits(root: RootDatabase) {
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

  return function changeTogether<R>(work: () => R) {
    return new Promise<R>((resolve, fail) => {
      let settle: () => void
      const make = () => {
        try {
          // Inside the shared transaction this is one of its own, which can be taken back alone.
          const result = root.transactionSync(atOnce(work))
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
