import { beforeEach, expect, test, vi } from 'vitest'

let BlockFactory: typeof import('./index.ts').BlockFactory
let Buffer: typeof import('./index.ts').Buffer

/** The pool is as long-lived as the process, so each test takes a new one. */
beforeEach(async () => {
  vi.resetModules()
  ;({ BlockFactory, Buffer } = await import('./index.ts'))
})

const ascending = (length: number) => Uint8Array.from({ length }, (_, at) => at)

test('a full block makes way for a longer one, and so do all later ones', () => {
  const kept = new Buffer().release().block
  expect(new Buffer().block).toBe(kept)

  const b = new Buffer()
  for (const byte of ascending(2048)) b.setUint8(byte)
  expect([b.offset, b.block.length, BlockFactory.acquire().length]).toEqual([2048, 2548, 2548])
  expect(b.toBytes()).toEqual(ascending(2048))
})

test('every way to the same position ends in the same block', () => {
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

test('a block is given back once, and only if it is the pool’s', () => {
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

test('a block given back while it is in use again stays with its new user', () => {
  const first = new Buffer()
  first.release()
  const second = new Buffer()
  first.release()
  expect(new Buffer().block).not.toBe(second.block)
})

test('a long frame read to its end makes later blocks longer, and nothing appears behind it', () => {
  const b = new Buffer(0, ascending(3000))
  b.getBinary(3000)
  expect(BlockFactory.acquire().length).toBe(3048)
  expect(() => b.getUint8()).toThrow('Unexpected end of data')
  expect(() => new Buffer(5000, new Uint8Array(5000)).getUint8()).toThrow('Unexpected end of data')
})

test('writing behind a received frame leaves the frame’s own memory alone', () => {
  const memory = ascending(20)
  const b = new Buffer(8, memory.subarray(0, 8))
  b.setUint32(0)
  expect([b.toBytes(), memory]).toEqual([Uint8Array.of(0, 1, 2, 3, 4, 5, 6, 7, 0, 0, 0, 0), ascending(20)])
  expect(b.block.length).toBe(8 + 2048)
})

test('raw bytes leave room behind them', () => {
  const b = new Buffer(3)
  b.setBinary(ascending(10_000))
  expect([b.offset, b.block.length]).toEqual([10_003, 10_003 + 2048])
})

test('copying checks both ends', () => {
  expect(BlockFactory.copy(new Uint8Array(4), ascending(3))).toEqual(Uint8Array.of(0, 1, 2, 0))
  expect(BlockFactory.copy(new Uint8Array(4), ascending(9), 1, 2, 5)).toEqual(Uint8Array.of(0, 0, 5, 6))
  expect(() => BlockFactory.copy(new Uint8Array(4), ascending(9), 2, 2)).toThrow('dst is too small')
  expect(() => BlockFactory.copy(new Uint8Array(9), ascending(4), 2, 0, 2)).toThrow('src is too small')
})
