import { Buffer as Bytes } from 'node:buffer'
import type { Database, Key, RootDatabase } from 'lmdb'
import { TorvelRuntime } from '#protocol'

const { Buffer } = TorvelRuntime

interface Readable<T> {
  Read(buffer: TorvelRuntime.Buffer): T
}

/**
 * Stores protocol values by key, in their wire format. Each read returns a new value. To change a row, change that
 * value and `put` it back.
 */
export class Table<K extends Key, T extends TorvelRuntime.Type> {
  private readonly rows: Database<Uint8Array, K>

  constructor(
    root: RootDatabase,
    name: string,
    private readonly type: Readable<T>,
  ) {
    this.rows = root.openDB<Uint8Array, K>({ name, encoding: 'binary' })
  }

  get(key: K) {
    const bytes = this.rows.get(key)
    return bytes && this.read(bytes)
  }
  /** Returns the existing rows for these keys, without duplicates. */
  getAll(keys: Iterable<K>): T[] {
    return [...new Set(keys)].flatMap(key => this.get(key) ?? [])
  }
  /**
   * Returns the last existing rows for these keys, in the order of the keys. Returns at least one row and stops once
   * they have this many bytes.
   */
  getLast(keys: K[], bytes: number): T[] {
    const rows: T[] = []
    for (let at = keys.length - 1; at >= 0 && bytes > 0; at--) {
      const row = this.rows.get(keys[at]!)
      if (!row) continue
      rows.push(this.read(row))
      bytes -= row.length
    }
    return rows.reverse()
  }
  has(key: K) {
    return this.rows.doesExist(key)
  }
  put(key: K, value: T) {
    const buffer = new Buffer()
    value.Write(buffer)
    this.rows.put(key, buffer.toBytes())
    buffer.release()
  }
  /** Stores a row if it differs from the previous one. Returns whether it does. */
  update(key: K, value: T) {
    const buffer = new Buffer()
    value.Write(buffer)
    const [before, bytes] = [this.rows.get(key), buffer.toBytes()]
    const isChanged = !before || Bytes.compare(before, bytes) !== 0
    if (isChanged) this.rows.put(key, bytes)
    buffer.release()
    return isChanged
  }
  remove(key: K) {
    this.rows.remove(key)
  }
  /**
   * Yields the rows from `start` up to but not including `end`, sorted by key. With `reverse`, goes down from `start`.
   */
  *range(options: { start?: Key; end?: Key; limit?: number; reverse?: boolean } = {}): Generator<[K, T]> {
    for (const { key, value } of this.rows.getRange(options)) yield [key, this.read(value)]
  }
  /** Returns the rows of a range without their keys. */
  values(options?: Parameters<this['range']>[0]) {
    return Array.from(this.range(options), ([, row]) => row)
  }
  /** Returns the keys of a range. */
  keys(options?: Parameters<this['range']>[0]): K[] {
    return [...this.rows.getKeys(options)]
  }
  /** Returns the last key below `end`, or the last key of the table. */
  lastKey(end?: Key) {
    const [last] = this.rows.getKeys({ reverse: true, limit: 1, start: end, exclusiveStart: end !== undefined })
    return last
  }

  private read(bytes: Uint8Array) {
    return this.type.Read(new Buffer(0, bytes))
  }
}
