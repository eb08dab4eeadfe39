import { describe, expect, test } from 'vitest'
import { Boundary, Count, ValueId, ValueIdSet } from '../types/data.ts'
import { Status } from '../types/account.ts'
import { Listings } from '../types/common.ts'
import { TypeId } from '../types/torvel.ts'
import * as runtime from './index.ts'

const { Buffer, EMPTY, Type, TorvelId, TorvelIds, TorvelUint32 } = runtime

interface Plain {
  new (value: any): runtime.Type
  Read(b: runtime.Buffer): unknown
}
const primitives: [string, Plain, number, unknown, string, unknown][] = [
  ['uint8', runtime.TorvelUint8, 1, 0x1ff, 'ff', 255],
  ['uint16', runtime.TorvelUint16, 2, 0x10002, '0002', 2],
  ['uint16', runtime.TorvelFieldId, 2, 7, '0007', 7],
  ['bool', runtime.TorvelBool, 3, true, '01', true],
  ['uint32', runtime.TorvelUint32, 4, -1, 'ffffffff', 4294967295],
  ['int8', runtime.TorvelInt8, 5, -1, 'ff', -1],
  ['int16', runtime.TorvelInt16, 6, -2, 'fffe', -2],
  ['int32', runtime.TorvelInt32, 7, -1, 'ffffffff', -1],
  ['string', runtime.TorvelString, 8, 'hi', '000000026869', 'hi'],
  ['float32', runtime.TorvelFloat32, 9, 0.5, '3f000000', 0.5],
  ['binary', runtime.TorvelBinary, 10, Uint8Array.of(1, 2, 3), '00000003010203', Uint8Array.of(1, 2, 3)],
  ['uint64', runtime.TorvelUint64, 11, 2n, '0000000000000002', 2n],
  ['char', runtime.TorvelChar, 12, 'AB', '00000041', 'A'],
  ['char', runtime.TorvelChar, 12, '', '00000000', '\0'],
  ['uint128', runtime.TorvelUint128, 13, 1n, '00000000000000000000000000000001', 1n],
  ['id', runtime.TorvelId, 15, 5, '00000005', 5],
]

test.each(primitives)('writes and reads %s', (name, type, id, value, bytes, back) => {
  const made = new type(value)
  const b = new Buffer()
  expect([made.Id(), made.Name(), made.Version(), `${made}`]).toEqual([id, name, 0, name])
  expect(made.Write(b)).toBe(bytes.length / 2)
  expect(globalThis.Buffer.from(b.toBytes()).toString('hex')).toBe(bytes)
  expect(type.Read(b.move(0))).toMatchObject({ value: back })
})

test('reads a character from the last two of its four bytes', () => {
  expect(runtime.TorvelChar.Read(new Buffer(0, Uint8Array.of(0, 1, 0, 0x41))).value).toBe('A')
})

describe('every value', () => {
  const value = new TorvelUint32(5)

  test('compares its type with a name or with another value', () => {
    expect([value.Is('uint32'), value.Is(new TorvelUint32(6)), value.Is('TypeId')]).toEqual([true, true, false])
    expect(() => value.Assert('string')).toThrow('Expected [string] but got [uint32].')
    expect(() => value.Is(5 as never)).toThrow('Expected one of (Type | string)')
    expect(() => Type.Read(new Buffer())).toThrow('Unimplemented')
  })

  test("is excluded from Vue's reactivity by a property that isn't enumerable", () => {
    for (const any of [value, EMPTY, new ValueIdSet(), Boundary.All(), Status.Online()]) {
      expect((any as unknown as Record<string, unknown>).__v_skip).toBe(true)
      expect(Object.keys(any)).not.toContain('__v_skip')
    }
  })
})

describe('a union', () => {
  const last = Boundary.Last(new Count(50))

  test('provides the number and the name of its kind', () => {
    expect([last.kind, last.is, last.IsOfKind('Last'), last.IsOfKind('Nothing' as never)]).toEqual([
      3,
      'Last',
      true,
      false,
    ])
    expect([Boundary.TorvelKind.Last, Boundary.TorvelKind[3]]).toEqual([3, 'Last'])
    expect(() => last.AssertIsOfKind('First')).toThrow('Is not of kind [First]')
  })

  test('passes its payload to the handler of its kind', () => {
    const none = () => 0
    const on = { All: none, At: none, First: none, Page: none, Range: none, Random: none, After: none }
    expect(last.Match({ ...on, Last: count => count.value })).toBe(50)
    expect(() => new Boundary(99, EMPTY).Match({ ...on, Last: none })).toThrow('Invalid kind')
  })

  test('reuses one object for each kind that has no payload', () => {
    const b = new Buffer()
    Status.Busy(new runtime.TorvelEmpty()).Write(b)
    expect(Status.Read(b.move(0))).toBe(Status.Busy())
    expect(new Status(1, EMPTY).IsOfKind('Busy')).toBe(true)
  })
})

describe('a set', () => {
  test('keeps equal elements and finds them by value', () => {
    const ids = new ValueIdSet([new ValueId(1), new ValueId(1)]).add(new ValueId(2))
    expect([ids.size, ids.has(new ValueId(2)), ids.has(new ValueId(3))]).toEqual([3, true, false])
    expect([ids.delete(new ValueId(1)), ids.delete(new ValueId(3))]).toEqual([true, false])
    expect(Array.from(ids, id => id.value)).toEqual([1, 2])
  })

  test('of IDs reads and writes like any other set', () => {
    const b = new Buffer()
    expect(new TorvelIds([new TorvelId(1), new TorvelId(1)]).Write(b)).toBe(12)
    expect(Array.from(TorvelIds.Read(b.move(0)), id => id.value)).toEqual([1, 1])
  })
})

test('a map keeps entries with equal keys, and finds the last one', () => {
  const [one, two] = [new ValueIdSet(), new ValueIdSet([new ValueId(2)])]
  const key = new TypeId(1)
  const map = new Listings([[new TypeId(1), one]]).set(key, one).set(key, two)
  expect([map.size, map.get(new TypeId(1)), map.get(new TypeId(2))]).toEqual([2, two, undefined])
  expect([...map.values()]).toEqual([one, two])
  expect([map.delete(new TypeId(1)), map.get(new TypeId(1)), map.delete(new TypeId(5))]).toEqual([true, one, false])
  expect([...map].map(([id]) => id.value)).toEqual([1])
})
