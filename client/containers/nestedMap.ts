import { KeyedContainer } from './keyed.ts'

/** A map from keys to inner maps. */
export class NestedMap<K, S, V> extends KeyedContainer<K, Map<S, V>> {
  [Symbol.iterator]() {
    return this.map.entries()
  }
  *toIterableValues(): Generator<V> {
    for (const inner of this.map.values()) yield* inner.values()
  }
  delete(key: K) {
    return this.map.delete(key)
  }
  deleteSubValue(key: K, subKey: S) {
    return this.map.get(key)?.delete(subKey) ?? false
  }
  get(key: K, subKey: S): V | null {
    return this.map.get(key)?.get(subKey) ?? null
  }
  /** Returns null for a missing key or, with `create`, an empty map that isn't stored: only `set` adds keys. */
  getSubMap(key: K, create: true): Map<S, V>
  getSubMap(key: K, create?: boolean): Map<S, V> | null
  getSubMap(key: K, create = false) {
    return this.map.get(key) ?? (create ? new Map<S, V>() : null)
  }
  has(key: K) {
    return this.map.has(key)
  }
  hasSubValue(key: K, subKey: S) {
    return this.map.get(key)?.has(subKey) ?? false
  }
  set(key: K, subKey: S, value: V) {
    const inner = this.map.get(key)
    if (inner) inner.set(subKey, value)
    else this.map.set(key, new Map([[subKey, value]]))
    return this
  }
  sortTopLevel(compare: (a: K, b: K) => number) {
    const sorted = [...this.map].sort(([a], [b]) => compare(a, b))
    this.map.clear()
    for (const [key, inner] of sorted) this.map.set(key, inner)
    return this
  }
  /** Leaves the entries out of JSON. */
  toJSON() {
    return { value: '' }
  }
}
