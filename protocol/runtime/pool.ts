/** Step by which the standard length grows, in bytes. */
const STEP = 500

/** Length of new blocks, in bytes; grows with the longest frame so far. */
export let standardLength = 2048
let free: Uint8Array[] = []

/**
 * Memory allocated by `growBlock`. Only a block with such memory may grow in place, since other memory may contain
 * foreign data.
 */
const growable = /* @__PURE__ */ new WeakSet<ArrayBufferLike>()

/** Raises the standard length above a position if necessary, and returns whether it did. */
export function raiseStandardLength(position: number) {
  if (standardLength > position) return false
  standardLength += STEP * Math.ceil((position + 1 - standardLength) / STEP)
  free = []
  return true
}

/**
 * Returns the bytes in a block of another length. Doubles the allocated memory, so that growing in small steps copies
 * little.
 */
export function growBlock(block: Uint8Array, length: number) {
  if (growable.has(block.buffer) && block.buffer.byteLength >= length) return new Uint8Array(block.buffer, 0, length)
  const memory = new ArrayBuffer(Math.max(length, 2 * block.length))
  const grown = new Uint8Array(memory, 0, length)
  growable.add(memory)
  grown.set(block)
  return grown
}

/** Process-wide pool of blocks, the byte arrays that frames are written to. */
export const BlockFactory = {
  acquire: () => free.pop() ?? new Uint8Array(standardLength),

  release(block: Uint8Array) {
    if (block.length === standardLength) free.push(block)
  },

  /**
   * Wraps bytes without copying them. Always returns a plain `Uint8Array`, since `slice` of Node's `Buffer` doesn't
   * copy.
   */
  from: (bytes: Uint8Array) =>
    bytes.constructor === Uint8Array ? bytes : new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.length),

  copy(dst: Uint8Array, src: Uint8Array, count = 0, dstOffset = 0, srcOffset = 0) {
    if (dst.length <= dstOffset + count) throw new RangeError('dst is too small')
    if (src.length <= srcOffset + count) throw new RangeError('src is too small')
    dst.set(src.subarray(srcOffset, srcOffset + dst.length - dstOffset), dstOffset)
    return dst
  },

  sizeToFit: (position: number, block: Uint8Array) =>
    raiseStandardLength(position) ? growBlock(block, standardLength) : block,
}
