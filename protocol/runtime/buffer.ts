import { DecodingError } from './error.ts'
import { BlockFactory, growBlock, raiseStandardLength, standardLength } from './pool.ts'
import { byteLength, decode, encode } from './text.ts'

/** Maximum nesting depth of sized items. */
const DEPTH = 250

/** A cursor that reads or writes one frame. All numbers are big-endian. */
export class Buffer {
  declare block: Uint8Array
  declare offset: number
  /** Positions of the sizes that are yet to be written. */
  declare sizeOffset: number[]
  /** Position at which reading stops: the end of the frame or of the current item. */
  declare limit: number
  declare private view: DataView
  declare private depth: number
  /** Whether the block belongs to the pool and has not been released. */
  declare private pooled: boolean

  constructor(offset = 0, bytes?: Uint8Array) {
    this.offset = this.depth = 0
    this.sizeOffset = []
    this.use(bytes ? BlockFactory.from(bytes) : BlockFactory.acquire(), !bytes)
    this.move(offset)
  }

  private use(block: Uint8Array, pooled: boolean) {
    this.block = block
    this.view = new DataView(block.buffer, block.byteOffset, block.length)
    this.limit = block.length
    this.pooled = pooled
  }

  /**
   * Moves the cursor. At the end of a block from the pool, extends the block. Never extends a received frame, so that
   * nothing can be read past its end.
   */
  move(position: number) {
    if (position < 0) return this
    this.offset = position
    if (position === this.block.length && raiseStandardLength(position) && this.pooled)
      this.use(growBlock(this.block, standardLength), true)
    return this
  }
  next() {
    return this.move(this.offset + 1)
  }
  prev() {
    return this.move(this.offset - 1)
  }

  toBytes() {
    return this.block.slice(0, this.offset)
  }
  resize(length: number) {
    const block = new Uint8Array(length)
    block.set(this.block.subarray(0, Math.min(this.offset, length)))
    this.use(block, false)
  }
  /**
   * Returns the block to the pool. Senders call this after `toBytes`, since otherwise every new frame allocates a block
   * as long as the longest frame so far.
   */
  release() {
    if (this.pooled) BlockFactory.release(this.block)
    this.pooled = false
    return this
  }

  /** Reserves space at the cursor, moves the cursor past it, and returns its position. */
  private room(count: number) {
    const at = this.offset
    const end = at + count
    if (end >= this.block.length) this.grow(end)
    this.offset = end
    return at
  }
  private grow(end: number) {
    const { length } = this.block
    if (end > length && length < standardLength)
      this.use(growBlock(this.block, Math.max(end, length + standardLength)), false)
    if (end >= this.block.length && raiseStandardLength(end)) this.use(growBlock(this.block, standardLength), true)
  }

  setUint8(value: number) {
    const at = this.room(1)
    this.block[at] = value
    return 1
  }
  setUint16(value: number) {
    const at = this.room(2)
    this.view.setUint16(at, value)
    return 2
  }
  setUint32(value: number) {
    const at = this.room(4)
    this.view.setUint32(at, value)
    return 4
  }
  setUint64(value: bigint) {
    const at = this.room(8)
    this.view.setBigUint64(at, value)
    return 8
  }
  setUint128(value: bigint) {
    return this.setUint64(value >> 64n) + this.setUint64(value)
  }
  setBool(value: boolean) {
    return this.setUint8(value ? 1 : 0)
  }
  setFloat32(value: number) {
    const at = this.room(4)
    this.view.setFloat32(at, value)
    return 4
  }
  setUint(value: number, byteCount: number) {
    if (byteCount === 1) return this.setUint8(value)
    if (byteCount === 2) return this.setUint16(value)
    if (byteCount === 4) return this.setUint32(value)
    throw new RangeError(`setUint called with unhandled byteCount: [${byteCount}]`)
  }
  setSize(value: number) {
    return this.setUint32(value)
  }
  setBinary(bytes: Uint8Array) {
    this.use(growBlock(this.block, this.offset + bytes.length + standardLength), false)
    this.block.set(bytes, this.room(bytes.length))
    return bytes.length
  }
  setString(text: string) {
    if (typeof text !== 'string') throw notText(text)
    const at = this.offset
    if (at + 3 * text.length >= this.block.length) this.room(byteLength(text))
    this.offset = encode(text, this.block, at)
    return this.offset - at
  }
  /** Writes a text, preceded by its size in bytes. */
  setText(text: string) {
    const at = this.room(4)
    const size = this.setString(text)
    this.view.setUint32(at, size)
    return 4 + size
  }

  startSizeRecording() {
    if (this.sizeOffset.push(this.offset) > DEPTH) throw new RangeError('Nested too deeply')
    this.setUint32(0)
    return this.offset
  }
  stopSizeRecording() {
    const at = this.sizeOffset.pop()
    if (at === undefined) throw new Error('Attempt to stopSize without first calling startSize.')
    const total = this.offset - at
    this.view.setUint32(at, total - 4)
    return total
  }

  /** Moves the cursor past some received bytes, and returns their position. */
  private take(count: number) {
    const at = this.offset
    const end = at + count
    if (end >= this.limit) this.reach(end)
    this.offset = end
    return at
  }
  private reach(end: number) {
    if (end > this.limit) throw new DecodingError('Unexpected end of data')
    if (end === this.block.length) raiseStandardLength(end)
  }

  getUint8() {
    return this.block[this.take(1)]!
  }
  getUint16() {
    return this.view.getUint16(this.take(2))
  }
  getUint32() {
    return this.view.getUint32(this.take(4))
  }
  getUint64() {
    return this.view.getBigUint64(this.take(8))
  }
  getUint128() {
    return (this.getUint64() << 64n) | this.getUint64()
  }
  getBool() {
    return this.getUint8() !== 0
  }
  getFloat32() {
    return this.view.getFloat32(this.take(4))
  }
  getUint(byteCount: number) {
    if (byteCount === 1) return this.getUint8()
    if (byteCount === 2) return this.getUint16()
    if (byteCount === 4) return this.getUint32()
    throw new RangeError(`getUint called with unhandled byteCount: [${byteCount}]`)
  }
  getSize() {
    return this.getUint32()
  }
  getEndFromSize() {
    const size = this.getUint32()
    const end = this.offset + size
    if (end > this.limit) throw new DecodingError('Unexpected end of data')
    return end
  }
  getBinary(byteCount: number) {
    const at = this.take(byteCount)
    return this.block.slice(at, at + byteCount)
  }
  getString(byteCount: number) {
    const at = this.take(byteCount)
    return decode(this.block, at, at + byteCount)
  }
  /** Reads a text, preceded by its size in bytes. */
  getText() {
    return this.getString(this.getUint32())
  }

  /** Enters a sized item, at whose end reading stops. Returns the outer limit for `leave`. */
  enter() {
    const outer = this.limit
    this.limit = this.getEndFromSize()
    if (++this.depth > DEPTH) throw new DecodingError('Nested too deeply')
    return outer
  }
  leave(outer: number) {
    this.depth--
    this.limit = outer
  }
  /** Throws an error for the field ID or kind number that was just read. */
  unexpected(type: string): never {
    const id = this.view.getUint16(this.offset - 2)
    throw new DecodingError(`Unexpected field id (${id}) for type (${type})`)
  }
}

function notText(value: unknown) {
  const json = JSON.stringify(value, (_, part) => (typeof part === 'bigint' ? `${part}` : part))
  return new TypeError(`The value of string must be typeof string, recieved: [${typeof value}] (value is: [${json}])`)
}
