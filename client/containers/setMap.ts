import { KeyedContainer } from './keyed.ts'

/** A map from keys to sets. */
export class SetMap<K, V> extends KeyedContainer<K, Set<V>> {
  get [Symbol.toStringTag]() {
    return 'SetMap'
  }
  *[Symbol.iterator](): Generator<[K, V]> {
    for (const [key, set] of this.map) for (const element of set) yield [key, element]
  }
  addToSet(key: K, element: V) {
    const set = this.map.get(key)
    if (set) set.add(element)
    else this.map.set(key, new Set([element]))
    return this
  }
  deleteFromSet(key: K, element: V) {
    return this.map.get(key)?.delete(element) ?? false
  }
  deleteSet(key: K) {
    return this.map.delete(key)
  }
  /** Returns an empty set for a missing key, without adding it to the map. */
  getSet(key: K): Set<V> {
    return this.map.get(key) ?? new Set()
  }
  hasInSet(key: K, element: V) {
    return this.map.get(key)?.has(element) ?? false
  }
  sizeOf(key: K) {
    return this.map.get(key)?.size ?? 0
  }
}
