import { toRaw } from 'vue'

class Later<V> {
  readonly make: () => V
  constructor(make: () => V) {
    this.make = make
  }
}

/** A map that can create a value on first access: of thousands of values that arrive at once, few are ever shown. */
export class LazyMap<K, V> extends Map<K, V> {
  /** Stores a function that creates the value on first access. Call it only while the key has no created value. */
  setLater(key: K, make: () => V) {
    const map = toRaw(this)
    // Trigger updates for new keys only: nothing can depend on a value that hasn't been created yet.
    const entries: Map<K, unknown> = map.has(key) ? map : this
    entries.set(key, new Later(make))
  }
  /** Returns the value if it has been created already. */
  getMade(key: K): V | undefined {
    return isMade(toRaw(this), key) ? this.get(key) : undefined
  }
  override get(key: K): V | undefined {
    const held: unknown = super.get(key)
    if (!(held instanceof Later)) return held as V | undefined
    const made = held.make()
    super.set(key, made)
    return made
  }
  override values(): MapIterator<V> {
    makeAll(this)
    return super.values()
  }
  override entries(): MapIterator<[K, V]> {
    makeAll(this)
    return super.entries()
  }
  override [Symbol.iterator](): MapIterator<[K, V]> {
    return this.entries()
  }
  override forEach(act: (value: V, key: K, map: Map<K, V>) => void) {
    makeAll(this)
    super.forEach(act)
  }
}

const isMade = <K>(map: Map<K, unknown>, key: K) => !(Map.prototype.get.call(map, key) instanceof Later)
function makeAll<K>(map: Map<K, unknown>) {
  for (const key of map.keys()) map.get(key)
}
