import fc from 'fast-check'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { definitions, exportedClass, sample, write } from './types.samples.ts'

const { Buffer, DecodingError, TorvelString } = P.TorvelRuntime
type Reader = ReturnType<typeof exportedClass>['type']

/** Whether the bytes can be decoded. Damaged bytes may be, but only without reading past their end. */
function canDecode(type: Reader, wire: Uint8Array) {
  const b = new Buffer(0, wire)
  let value: P.TorvelRuntime.Type
  try {
    value = type.Read(b)
  } catch (error) {
    if (error instanceof DecodingError) return false
    throw error
  }
  expect(b.offset).toBeLessThanOrEqual(wire.length)
  // A four-byte sequence above the last code point is written back as two sequences of three bytes.
  expect(write(value).length).toBeLessThanOrEqual(1.5 * wire.length)
  return true
}

/** Creates a boot baseline that contains rich text. */
function baseline() {
  const { Element, ElementKind, Elements } = P.Display
  const element = (kind: P.Display.ElementKind) => new Element({ kind })
  const text = element(ElementKind.Text(new TorvelString('Grüße 👋')))
  const bold = element(ElementKind.Bold(new Elements([text])))
  const message = element(ElementKind.Root(new Elements([element(ElementKind.Block(new Elements([bold, text])))])))
  const accountId = new P.Id.AccountId(7)
  const event = new P.Account.AccountEvent({
    accountId,
    created: new P.Torvel.SecondClock(1_800_000_000n),
    change: P.Account.AccountChange.Profile(P.Account.ProfileChange.Name(new P.Common.Name('Ada'))),
  })
  const notification = new P.Notification.Notification({
    id: new P.Id.NotificationId(1),
    kind: P.Notification.NotificationKind.AccountEvent(event),
    message,
  })
  return P.Aggregate.BootEvent.Baseline(
    new P.Aggregate.Baseline({
      accountMap: new P.Account.AccountMap([[accountId, new P.Account.Account({ id: accountId })]]),
      online: new P.Id.AccountIds([accountId]),
      unreadNotifications: new P.Notification.AccountNotifications([
        [accountId, new P.Notification.Notifications([notification])],
      ]),
    }),
  )
}

test('rejects every truncated frame', () => {
  const frame = write(baseline())
  expect(canDecode(P.Aggregate.BootEvent, frame)).toBe(true)
  for (let length = 0; length < frame.length; length++)
    expect([length, canDecode(P.Aggregate.BootEvent, frame.slice(0, length))]).toEqual([length, false])
})

test('decodes or rejects a frame with any byte changed', () => {
  const frame = write(baseline())
  for (let at = 0; at < frame.length; at++)
    for (const change of [1, 2, 4, 8, 16, 32, 64, 128, 255]) {
      frame[at]! ^= change
      canDecode(P.Aggregate.BootEvent, frame)
      frame[at]! ^= change
    }
})

test('decodes or rejects damaged bytes of every type', () => {
  for (const definition of definitions) {
    const { type } = exportedClass(definition)
    const damaged = fc.property(fc.gen(), any => {
      const wire = sample(any, definition).sent
      const from = any(fc.nat, wire.length)
      wire.splice(from, any(fc.nat, 4), ...any(fc.uint8Array, { maxLength: 4 }))
      canDecode(type, Uint8Array.from(wire))
    })
    fc.assert(damaged, { numRuns: 5 })
  }
})

test('rejects items that are nested more than 250 levels deep', () => {
  // Each bold element contains the next one. An element and its list are two sized items of twelve bytes in total.
  const nested = (levels: number) => {
    const wire = new DataView(new ArrayBuffer(12 * levels))
    for (let at = 0; at < wire.byteLength; at += 12) {
      wire.setUint32(at, wire.byteLength - at - 4)
      wire.setUint32(at + 8, wire.byteLength - at - 12)
    }
    return new Uint8Array(wire.buffer)
  }
  expect(canDecode(P.Display.Element, nested(125))).toBe(true)
  for (const levels of [126, 100_000])
    expect(() => P.Display.Element.Read(new Buffer(0, nested(levels)))).toThrow(new DecodingError('Nested too deeply'))
})
