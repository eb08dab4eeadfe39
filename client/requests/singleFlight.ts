/** Lets one piece of work for each key be under way at a time. */
export class SingleFlightRegistry<K, T> {
  singletons = new Map<K, () => Promise<T>>()
  /** The starter of the flight; later work for a key whose flight has not ended is not used. */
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

/** The same work, shared by all who ask for one key while it is under way. */
export function singleFlight<K, T>(work: (key: K) => Promise<T>): (key: K) => Promise<T> {
  const flights = new SingleFlightRegistry<K, T>()
  return key => flights.registerCallback(key, () => work(key))()
}
