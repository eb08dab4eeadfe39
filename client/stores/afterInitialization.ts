let released = false
const queue: (() => void)[] = []

/** Runs the callback after the first initialization, or immediately if that has already ended. */
export function afterInitialization<T>(callback: () => T | Promise<T>): Promise<T> {
  return new Promise((fulfil, fail) => {
    const run = () => {
      try {
        fulfil(callback())
      } catch (error) {
        fail(error)
      }
    }
    if (released) run()
    else queue.push(run)
  })
}

/** Runs the queued callbacks. Only the initialization may call this. */
export function releaseQueue() {
  released = true
  for (const run of queue.splice(0)) run()
}
