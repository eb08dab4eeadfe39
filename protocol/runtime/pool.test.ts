import { beforeEach, expect, test, vi } from 'vitest'

let BlockFactory: typeof import('./index.ts').BlockFactory
let Buffer: typeof import('./index.ts').Buffer

/** The pool lives as long as the process, so each test loads a new one. */
beforeEach(async () => {
  vi.resetModules()
  ;({ BlockFactory, Buffer } = await import('./index.ts'))
})

const ascending = (length: number) => Uint8Array.from({ length }, (_, at) => at)

test('replaces a full block with a longer one, and makes later blocks as long', () => {
  const kept = new Buffer().release().block
  expect(new Buffer().block).toBe(kept)

  const b = new Buffer()
  for (const byte of ascending(2048)) b.setUint8(byte)
  expect([b.offset, b.block.length, BlockFactory.acquire().length]).toEqual([2048, 2548, 2548])
  expect(b.toBytes()).toEqual(ascending(2048))
})

test('extends a block to the same length, however the cursor reaches its position', () => {
  const ways: ((b: InstanceType<typeof Buffer>) => unknown)[] = [
    b => b.setString('x'.repeat(4000)),
    b => b.setString('é'.repeat(2000)),
    b => Array.from({ length: 500 }, () => b.setUint64(1n)),
    b => Array.from({ length: 4000 }, () => b.next()),
  ]
  const lengths = ways.map(go => {
    const b = new Buffer()
    go(b)
    return [b.offset, b.block.length]
  })
  expect(lengths).toEqual(ways.map(() => [4000, 4048]))
})

test('releases a block only once, and only if it belongs to the pool', () => {
  const b = new Buffer()
  b.release().release()
  expect(new Buffer().block).not.toBe(new Buffer().block)

  const foreign = new Uint8Array(2048)
  new Buffer(0, foreign).release()
  const resized = new Buffer()
  resized.resize(2048)
  resized.release()
  expect([foreign, resized.block]).not.toContain(BlockFactory.acquire())
})

test('ignores a second release of a block that is in use again', () => {
  const first = new Buffer()
  first.release()
  const second = new Buffer()
  first.release()
  expect(new Buffer().block).not.toBe(second.block)
})

test('makes later blocks longer after reading a long frame, but never reads past its end', () => {
  const b = new Buffer(0, ascending(3000))
  b.getBinary(3000)
  expect(BlockFactory.acquire().length).toBe(3048)
  expect(() => b.getUint8()).toThrow('Unexpected end of data')
  expect(() => new Buffer(5000, new Uint8Array(5000)).getUint8()).toThrow('Unexpected end of data')
})

test('does not overwrite the memory after a received frame', () => {
  const memory = ascending(20)
  const b = new Buffer(8, memory.subarray(0, 8))
  b.setUint32(0)
  expect([b.toBytes(), memory]).toEqual([Uint8Array.of(0, 1, 2, 3, 4, 5, 6, 7, 0, 0, 0, 0), ascending(20)])
  expect(b.block.length).toBe(8 + 2048)
})

test('leaves free space after raw bytes', () => {
  const b = new Buffer(3)
  b.setBinary(ascending(10_000))
  expect([b.offset, b.block.length]).toEqual([10_003, 10_003 + 2048])
})

test('checks the lengths of source and destination when copying', () => {
  expect(BlockFactory.copy(new Uint8Array(4), ascending(3))).toEqual(Uint8Array.of(0, 1, 2, 0))
  expect(BlockFactory.copy(new Uint8Array(4), ascending(9), 1, 2, 5)).toEqual(Uint8Array.of(0, 0, 5, 6))
  expect(() => BlockFactory.copy(new Uint8Array(4), ascending(9), 2, 2)).toThrow('dst is too small')
  expect(() => BlockFactory.copy(new Uint8Array(9), ascending(4), 2, 0, 2)).toThrow('src is too small')
})
