import { Buffer as Bytes } from 'node:buffer'
import type { Database, Key, RootDatabase } from 'lmdb'
import { TorvelRuntime } from '#protocol'

const { Buffer } = TorvelRuntime

interface Readable<T> {
  Read(buffer: TorvelRuntime.Buffer): T
}

/** Protocol values by key, kept in their wire form. Every reading makes a new value: change it, then `put` it back. */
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
  /** Of several keys the rows that there are, each once. */
  getAll(keys: Iterable<K>): T[] {
    return [...new Set(keys)].flatMap(key => this.get(key) ?? [])
  }
  /** Of several keys the last rows that there are, in their order: at least one, and no more than fill so many bytes. */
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
  /** Returns whether the row is another than before. */
  put(key: K, value: T) {
    const buffer = new Buffer()
    value.Write(buffer)
    const [before, bytes] = [this.rows.get(key), buffer.toBytes()]
    const isNew = !before || Bytes.compare(before, bytes) !== 0
    if (isNew) this.rows.put(key, bytes)
    buffer.release()
    return isNew
  }
  remove(key: K) {
    this.rows.remove(key)
  }
  /** Rows in the order of their keys, from `start` up to and without `end`; with `reverse` downwards from `start`. */
  *range(options: { start?: Key; end?: Key; limit?: number; reverse?: boolean } = {}): Generator<[K, T]> {
    for (const { key, value } of this.rows.getRange(options)) yield [key, this.read(value)]
  }
  /** The rows of such a range without their keys. */
  values(options?: Parameters<this['range']>[0]) {
    return Array.from(this.range(options), ([, row]) => row)
  }
  /** The keys of such a range. */
  keys(options?: Parameters<this['range']>[0]): K[] {
    return [...this.rows.getKeys(options)]
  }
  /** The last key below `end`, or of the whole table. */
  lastKey(end?: Key) {
    const [last] = this.rows.getKeys({ reverse: true, limit: 1, start: end, exclusiveStart: end !== undefined })
    return last
  }

  private read(bytes: Uint8Array) {
    return this.type.Read(new Buffer(0, bytes))
  }
}
