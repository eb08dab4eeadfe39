import type { Buffer } from './buffer.ts'
import { TorvelId } from './primitives.ts'
import { type Named, Type } from './type.ts'

/** An ordered list. */
export abstract class TorvelList<T extends Type> extends Type {
  declare values: T[]
  constructor(values: Iterable<T> = []) {
    super()
    this.values = [...values]
  }
  /** Called by generated code as it reads a list. */
  add(value: T) {
    this.values.push(value)
  }
  Write(b: Buffer) {
    b.startSizeRecording()
    for (const value of this.values) value.Write(b)
    return b.stopSizeRecording()
  }
}

/** Elements in insertion order. Keeps equal elements; lookups compare by value. */
export abstract class TorvelSet<T extends Type> extends Type {
  declare protected readonly items: T[]
  constructor(items: Iterable<T> = []) {
    super()
    this.items = [...items]
  }
  get size() {
    return this.items.length
  }
  add(item: T) {
    this.items.push(item)
    return this
  }
  has(item: T) {
    return this.items.some(held => same(held, item))
  }
  delete(item: T) {
    const at = this.items.findIndex(held => same(held, item))
    if (at >= 0) this.items.splice(at, 1)
    return at >= 0
  }
  values() {
    return this.items.values()
  }
  [Symbol.iterator]() {
    return this.items.values()
  }
  /** Throws for another type. The error names the set's own type as the expected one. */
  override Assert(expected: Named) {
    if (!this.Is(expected)) throw new TypeError(`Expected [${this.constructor.name}] but got [${this.Name()}].`)
  }
  Write(b: Buffer) {
    b.startSizeRecording()
    for (const item of this.items) item.Write(b)
    return b.stopSizeRecording()
  }
}

/** Entries in insertion order. Keeps entries with equal keys; lookups compare by value and find the last one. */
export abstract class TorvelMap<K extends Type, V extends Type> extends Type {
  declare protected readonly heldKeys: K[]
  declare protected readonly heldValues: V[]
  constructor(entries: Iterable<readonly [K, V]> = []) {
    super()
    this.heldKeys = []
    this.heldValues = []
    for (const [key, value] of entries) this.add(key, value)
  }
  get size() {
    return this.heldKeys.length
  }
  private find(key: K) {
    return this.heldKeys.findLastIndex(held => same(held, key))
  }
  /** Appends an entry, even if there is one with an equal key. */
  add(key: K, value: V) {
    this.heldKeys.push(key)
    this.heldValues.push(value)
  }
  /** Replaces the value of this key object, or appends an entry if the map lacks the object. */
  set(key: K, value: V) {
    const at = this.heldKeys.lastIndexOf(key)
    if (at < 0) this.add(key, value)
    else this.heldValues[at] = value
    return this
  }
  get(key: K) {
    return this.heldValues[this.find(key)]
  }
  has(key: K) {
    return this.find(key) >= 0
  }
  delete(key: K) {
    const at = this.find(key)
    if (at < 0) return false
    this.heldKeys.splice(at, 1)
    this.heldValues.splice(at, 1)
    return true
  }
  forEach(each: (value: V, key: K) => void) {
    for (const [key, value] of this) each(value, key)
  }
  keys() {
    return this.heldKeys.values()
  }
  values() {
    return this.heldValues.values()
  }
  entries() {
    return this.heldKeys.map((key, at): [K, V] => [key, this.heldValues[at]!]).values()
  }
  [Symbol.iterator]() {
    return this.entries()
  }
  Write(b: Buffer) {
    b.startSizeRecording()
    for (let at = 0; at < this.heldKeys.length; at++) {
      this.heldKeys[at]!.Write(b)
      this.heldValues[at]!.Write(b)
    }
    return b.stopSizeRecording()
  }
}

/** Whether two values are deeply equal. */
export function same(a: unknown, b: unknown): boolean {
  if (a === b || typeof a !== 'object' || typeof b !== 'object' || !a || !b) return a === b
  return Object.keys({ ...a, ...b }).every(key => same(a[key as never], b[key as never]))
}

export class TorvelIds extends TorvelSet<TorvelId> {
  Id() {
    return 16
  }
  Name() {
    return 'ids'
  }
  static override Read(b: Buffer) {
    const ids = new TorvelIds()
    const outer = b.enter()
    while (b.offset < b.limit) ids.add(new TorvelId(b.getUint32()))
    b.leave(outer)
    return ids
  }
}
