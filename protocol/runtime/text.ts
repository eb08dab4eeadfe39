import { DecodingError } from './error.ts'

/**
 * UTF-8 as used by the protocol. It differs from the platform's for invalid text: a lone high surrogate is dropped, a
 * lone low one is kept, and continuation bytes aren't validated.
 */

/** Returns the number of bytes that `encode` writes. */
export function byteLength(text: string) {
  let bytes = 0
  for (const char of text) {
    const code = char.codePointAt(0)!
    if (code < 0x80) bytes += 1
    else if (code < 0x800) bytes += 2
    else if (code > 0xffff) bytes += 4
    else if (!isHigh(code)) bytes += 3
  }
  return bytes
}

const isHigh = (unit: number) => unit >= 0xd800 && unit < 0xdc00
const isLow = (unit: number) => unit >= 0xdc00 && unit < 0xe000

/** Writes a text to a block with enough space, and returns the position after it. */
export function encode(text: string, block: Uint8Array, at: number) {
  for (let i = 0; i < text.length; i++) {
    let code = text.charCodeAt(i)
    if (code < 0x80) {
      block[at++] = code
      continue
    }
    if (code < 0x800) block[at++] = 0xc0 | (code >> 6)
    else {
      if (!isHigh(code)) block[at++] = 0xe0 | (code >> 12)
      else {
        const low = text.charCodeAt(i + 1)
        if (!isLow(low)) continue
        i++
        code = 0x10000 + ((code - 0xd800) << 10) + low - 0xdc00
        block[at++] = 0xf0 | (code >> 18)
        block[at++] = 0x80 | ((code >> 12) & 63)
      }
      block[at++] = 0x80 | ((code >> 6) & 63)
    }
    block[at++] = 0x80 | (code & 63)
  }
  return at
}

/**
 * Maximum number of bytes that are decoded here, which is faster than the platform's decoder for short texts. Reuses
 * one array for each length.
 */
const SHORT = 96
const reused = /* @__PURE__ */ Array.from({ length: SHORT + 1 }, (_, length) => new Array<number>(length).fill(0))
const platform = /* @__PURE__ */ new TextDecoder('utf-8', { fatal: true, ignoreBOM: true })

/** Decodes the text between two positions. */
export function decode(block: Uint8Array, at: number, end: number) {
  if (end - at <= SHORT) {
    const units = reused[end - at]!
    const count = decodeUnits(block, at, end, units)
    return String.fromCharCode.apply(null, count === units.length ? units : units.slice(0, count))
  }
  try {
    return platform.decode(block.subarray(at, end))
  } catch {
    // Invalid UTF-8 has to be decoded as well.
    const units: number[] = []
    decodeUnits(block, at, end, units)
    let text = ''
    for (let i = 0; i < units.length; i += 4096) text += String.fromCharCode(...units.slice(i, i + 4096))
    return text
  }
}

/** Decodes the text's code units into an array, and returns their number. */
function decodeUnits(block: Uint8Array, at: number, end: number, units: number[]) {
  let count = 0
  while (at < end) {
    let code = block[at++]!
    if (code > 0x7f) {
      if (code < 0xc0 || code > 0xf7) throw new DecodingError('Hit unhandled case in decode')
      const more = code < 0xe0 ? 1 : code < 0xf0 ? 2 : 3
      if (at + more > end) throw new DecodingError('Unexpected end of data')
      code &= 0x3f >> more
      for (const stop = at + more; at < stop;) code = (code << 6) | (block[at++]! & 63)
      if (code > 0xffff) {
        code -= 0x10000
        units[count++] = 0xd800 + (code >> 10)
        code = 0xdc00 + (code & 1023)
      }
    }
    units[count++] = code
  }
  return count
}
