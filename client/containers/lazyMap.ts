import { toRaw } from 'vue'

class LazyValue<V> {
  readonly create: () => V
  constructor(create: () => V) {
    this.create = create
  }
}

/** A map that can create a value on first access: of thousands of values that arrive at once, few are ever shown. */
export class LazyMap<K, V> extends Map<K, V> {
  /** Stores a function that creates the value on first access. Call it only while the key has no created value. */
  setFactory(key: K, create: () => V) {
    const map = toRaw(this)
    // Trigger updates for new keys only: nothing can depend on a value that hasn't been created yet.
    const entries: Map<K, unknown> = map.has(key) ? map : this
    entries.set(key, new LazyValue(create))
  }
  /** Returns the value if it has been created already. */
  getIfCreated(key: K): V | undefined {
    return isCreated(toRaw(this), key) ? this.get(key) : undefined
  }
  override get(key: K): V | undefined {
    const stored: unknown = super.get(key)
    if (!(stored instanceof LazyValue)) return stored as V | undefined
    const created = stored.create()
    super.set(key, created)
    return created
  }
  override values(): MapIterator<V> {
    createAll(this)
    return super.values()
  }
  override entries(): MapIterator<[K, V]> {
    createAll(this)
    return super.entries()
  }
  override [Symbol.iterator](): MapIterator<[K, V]> {
    return this.entries()
  }
  override forEach(act: (value: V, key: K, map: Map<K, V>) => void) {
    createAll(this)
    super.forEach(act)
  }
}

const isCreated = <K>(map: Map<K, unknown>, key: K) => !(Map.prototype.get.call(map, key) instanceof LazyValue)
function createAll<K>(map: Map<K, unknown>) {
  for (const key of map.keys()) map.get(key)
}
