import { expect, test } from 'vitest'
import * as P from '../index.ts'

const { Consumer, Producer } = P.HeaderRole

test.each([
  [new P.Header(0, Consumer, false), [0, 0, 0, 0]],
  [new P.Header(42, Producer, false), [0x80, 0, 0, 42]],
  [new P.Header(5, Consumer, true), [0x40, 0, 0, 5]],
  [new P.Header(5, Producer, true), [0xc0, 0, 0, 5]],
  [new P.Header(0x3fffffff, Producer, true), [255, 255, 255, 255]],
])('encodes %o in four bytes', (header, bytes) => {
  const frame = P.writeFrame(header, 1283, new P.Auth.Requester())
  expect([...frame]).toEqual([...bytes, 0, 0, 5, 3, 0, 0, 0, 0])
  expect(P.readFrame(frame)).toMatchObject({ header, call: 1283, buffer: { offset: 8 } })
})

test('continues with 1 after the last transaction ID', () => {
  const counter = new P.TransactionCounter()
  expect([counter.next(), counter.next()]).toEqual([0, 1])
  counter.id = 0x3fffffff
  expect([counter.next(), counter.next()]).toEqual([0x3fffffff, 1])
})
