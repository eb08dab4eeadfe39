/** Limits work to one run at a time for each key. */
export class SingleFlightRegistry<K, T> {
  singletons = new Map<K, () => Promise<T>>()
  /** Returns the function that starts the run for a key. While one is registered, ignores the new `work`. */
  registerCallback(key: K, work: () => Promise<T>): () => Promise<T> {
    const known = this.singletons.get(key)
    if (known) return known
    let flight: Promise<T> | undefined
    const start = () => {
      flight ??= work().finally(() => this.singletons.delete(key))
      return flight
    }
    this.singletons.set(key, start)
    return start
  }
}

/** Wraps an async function so that concurrent calls with the same key share one run. */
export function singleFlight<K, T>(work: (key: K) => Promise<T>): (key: K) => Promise<T> {
  const flights = new SingleFlightRegistry<K, T>()
  return key => flights.registerCallback(key, () => work(key))()
}
