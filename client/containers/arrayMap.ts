import { toRaw } from 'vue'
import { KeyedContainer } from './keyed.ts'

/** A map from keys to lists. */
export class ArrayMap<K, V> extends KeyedContainer<K, V[]> {
  get [Symbol.toStringTag]() {
    return 'ArrayMap'
  }
  get totalSize() {
    let total = 0
    for (const list of this.map.values()) total += list.length
    return total
  }
  *[Symbol.iterator](): Generator<[K, V]> {
    for (const [key, list] of this.map) for (const element of list) yield [key, element]
  }
  ensureArray(key: K): V[] {
    if (!this.map.has(key)) this.map.set(key, [])
    return this.map.get(key)!
  }
  asArrays() {
    return this.entries()
  }
  deleteArray(key: K) {
    return this.map.delete(key)
  }
  filterArray(key: K, test: (element: V) => boolean) {
    return this.getArray(key).filter(test)
  }
  findElement(key: K, test: (element: V) => boolean): V | null {
    return this.getArray(key).find(test) ?? null
  }
  /** Returns an empty list for a missing key, without adding it to the map. */
  getArray(key: K): V[] {
    return this.map.get(key) ?? []
  }
  hasInArray(key: K, element: V) {
    return this.getArray(key).includes(element)
  }
  lengthOf(key: K) {
    return this.getArray(key).length
  }
  shiftFromArray(key: K): V | null {
    return this.getArray(key).shift() ?? null
  }
  popFromArray(key: K): V | null {
    return this.getArray(key).pop() ?? null
  }
  pushToArray(key: K, element: V) {
    this.ensureArray(key).push(element)
  }
  /** Replaces the list, since shifting the elements of a reactive list one by one is slow. */
  unshiftToArray(key: K, element: V) {
    this.map.set(key, [element, ...toRaw(this.getArray(key))])
  }
  /** Replaces the list, for the same reason as `unshiftToArray`. */
  removeElement(key: K, wanted: V | ((element: V) => boolean)) {
    const list = this.getArray(key)
    const at = typeof wanted === 'function' ? list.findIndex(wanted as (element: V) => boolean) : list.indexOf(wanted)
    if (at >= 0) this.map.set(key, toRaw(list).toSpliced(at, 1))
    return at >= 0
  }
  sortAll(compare: (a: V, b: V) => number) {
    for (const list of this.map.values()) list.sort(compare)
    return this
  }
  sortArray(key: K, compare: (a: V, b: V) => number) {
    this.map.get(key)?.sort(compare)
    return this
  }
}
