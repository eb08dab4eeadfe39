let released = false
const queue: (() => void)[] = []

/** Runs at once when the first initialization has ended, else as soon as it has. */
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

/** Only for the initialization itself. */
export function releaseQueue() {
  released = true
  for (const run of queue.splice(0)) run()
}
