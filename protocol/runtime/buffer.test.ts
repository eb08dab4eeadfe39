import { describe, expect, test } from 'vitest'
import { Buffer, DecodingError } from './index.ts'

const hex = (bytes: Uint8Array) => [...bytes].map(byte => byte.toString(16).padStart(2, '0')).join(' ')
const received = (...bytes: number[]) => new Buffer(0, Uint8Array.from(bytes))

function written(write: (b: Buffer) => number) {
  const b = new Buffer()
  expect(write(b)).toBe(b.offset)
  return b
}

const values: [string, (b: Buffer) => number, string, (b: Buffer) => unknown, unknown][] = [
  ['8 bits', b => b.setUint8(0x1ff), 'ff', b => b.getUint8(), 255],
  ['16 bits', b => b.setUint16(0x10203), '02 03', b => b.getUint16(), 0x203],
  ['32 bits', b => b.setUint32(2 ** 32 + 2 ** 32 - 1), 'ff ff ff ff', b => b.getUint32(), 4294967295],
  [
    '64 bits',
    b => b.setUint64(0x0102030405060708n),
    '01 02 03 04 05 06 07 08',
    b => b.getUint64(),
    0x0102030405060708n,
  ],
  ['64 bits, wrapped', b => b.setUint64(-1n), 'ff ff ff ff ff ff ff ff', b => b.getUint64(), 2n ** 64n - 1n],
  [
    '128 bits',
    b => b.setUint128(2n ** 128n + (7n << 64n) + 1n),
    '00 00 00 00 00 00 00 07 00 00 00 00 00 00 00 01',
    b => b.getUint128(),
    (7n << 64n) + 1n,
  ],
  ['a boolean', b => b.setBool(true), '01', b => b.getBool(), true],
  ['a float', b => b.setFloat32(1), '3f 80 00 00', b => b.getFloat32(), 1],
  ['a size', b => b.setSize(5), '00 00 00 05', b => b.getSize(), 5],
  ['a two-byte number', b => b.setUint(258, 2), '01 02', b => b.getUint(2), 258],
  ['raw bytes', b => b.setBinary(Uint8Array.of(1, 2)), '01 02', b => b.getBinary(2), Uint8Array.of(1, 2)],
]

test.each(values)('writes and reads %s', (_, write, bytes, read, value) => {
  const b = written(write)
  expect(hex(b.toBytes())).toBe(bytes)
  const end = b.offset
  expect(read(b.move(0))).toEqual(value)
  expect(b.offset).toBe(end)
})

describe('text', () => {
  const texts: [string, string, string, string?][] = [
    ['a two-byte character', 'é', 'c3 a9'],
    ['a three-byte character', '日', 'e6 97 a5'],
    ['a surrogate pair', '\ud83d\ude00', 'f0 9f 98 80'],
    ['a null character', 'a\0b', '61 00 62'],
    ['a byte order mark', '\ufeffa', 'ef bb bf 61'],
    ['a lone high surrogate, which is dropped', 'a\ud83db', '61 62', 'ab'],
    ['a high surrogate at the end, which is dropped', 'a\ud83d', '61', 'a'],
    ['a lone low surrogate, which is kept', '\udc00', 'ed b0 80'],
  ]
  const long = 'x'.repeat(5000)

  test.each(texts)('writes and reads %s', (_, text, bytes, back = text) => {
    const b = written(b => b.setString(text))
    expect(hex(b.toBytes())).toBe(bytes)
    expect(b.move(0).getString(bytes.split(' ').length)).toBe(back)

    const longer = written(b => b.setString(long + text + long))
    expect(longer.move(0).getString(2 * long.length + bytes.split(' ').length)).toBe(long + back + long)
  })

  test('does not validate continuation bytes', () => {
    expect(received(0xc1, 0x01, 0xf0, 0x80, 0x81, 0x81).getString(6)).toBe('AA')
  })

  test.each([
    ['Hit unhandled case in decode', [0x80]],
    ['Hit unhandled case in decode', [0x61, 0xf8]],
    ['Unexpected end of data', [0x61, 0xe6, 0x97]],
  ])('%s', (message, bytes) => {
    expect(() => received(...bytes, 0x61).getString(bytes.length)).toThrow(new DecodingError(message))
    const after = new Array(200).fill(0x61)
    expect(() => received(...after, ...bytes).getString(after.length + bytes.length)).toThrow(
      new DecodingError(message),
    )
  })

  test('rejects values that are not strings', () => {
    expect(() => new Buffer().setString({ big: 5n } as never)).toThrow(
      'The value of string must be typeof string, recieved: [object] (value is: [{"big":"5"}])',
    )
  })
})

describe('sizes', () => {
  test('count the bytes up to the cursor', () => {
    const b = new Buffer()
    expect([b.startSizeRecording(), b.startSizeRecording()]).toEqual([4, 8])
    b.setBinary(Uint8Array.of(1, 2, 3))
    expect([b.stopSizeRecording(), b.stopSizeRecording()]).toEqual([7, 11])
    expect(hex(b.toBytes())).toBe('00 00 00 07 00 00 00 03 01 02 03')
    expect(b.move(0).getEndFromSize()).toBe(11)
  })

  test('can be nested at most 250 levels deep', () => {
    const b = new Buffer()
    for (let depth = 0; depth < 250; depth++) b.startSizeRecording()
    expect(() => b.startSizeRecording()).toThrow('Nested too deeply')
  })

  test('are rejected if they exceed the data', () => {
    const end = new DecodingError('Unexpected end of data')
    expect(() => received(0, 0, 0, 2, 1).getEndFromSize()).toThrow(end)
    expect(() => received(0, 0, 0, 2, 1).enter()).toThrow(end)
    const item = received(0, 0, 0, 1, 7, 8)
    const outer = item.enter()
    expect(() => item.getUint16()).toThrow(end)
    expect(item.getUint8()).toBe(7)
    item.leave(outer)
    expect(item.getUint8()).toBe(8)
    expect(() => item.getUint8()).toThrow(end)
  })
})

test.each([
  ['getUint called with unhandled byteCount: [3]', (b: Buffer) => b.getUint(3)],
  ['setUint called with unhandled byteCount: [3]', (b: Buffer) => b.setUint(1, 3)],
  ['Attempt to stopSize without first calling startSize.', (b: Buffer) => b.stopSizeRecording()],
])('%s', (message, act) => {
  expect(() => act(new Buffer())).toThrow(message)
})

test('moves the cursor, but not before the start', () => {
  const b = new Buffer(2)
  expect([b.next().offset, b.prev().offset, b.move(-1).offset, b.toBytes().length]).toEqual([3, 2, 2, 2])
})

test('reads received bytes in place, and returns copies', () => {
  const frame = globalThis.Buffer.from([1, 2, 3])
  const b = new Buffer(1, frame)
  const taken = b.getBinary(2)
  frame.fill(9)
  expect([...taken, ...b.toBytes()]).toEqual([2, 3, 9, 9, 9])
})
