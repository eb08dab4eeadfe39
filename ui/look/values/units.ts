import * as P from '#protocol'

type Unit = P.Look.Unit
/** By number: a scene asks for thousands of lengths in a frame. */
const PERCENTAGE = P.Look.Unit.TorvelKind.Percentage

/** Whole and within what the protocol can hold: a stored −25 would come back as 231. */
const held = (number: number, most: number) => Math.min(Math.max(Math.round(number) || 0, 0), most)

export const percentage = (number: number): Unit =>
  P.Look.Unit.Percentage(new P.TorvelRuntime.TorvelUint8(held(number, 100)))
export const pixels = (number: number): Unit =>
  P.Look.Unit.Pixel(new P.TorvelRuntime.TorvelUint16(held(number, 65_535)))
export const degrees = (number: number) => new P.Look.Degrees(held(number, 65_535))

/** The reference is the length that 100 % stands for. */
export const unitToPixels = ({ kind, value }: Unit, reference: number) =>
  kind === PERCENTAGE ? (value.value / 100) * reference : value.value

export const pixelsToPercentage = (length: number, reference: number) =>
  reference ? held((length / reference) * 100, 100) : 0

/** A length in the kind of unit that a field has already, so that it stays what the user chose. */
export const pixelsToMatchingUnit = (current: Unit | null | undefined, length: number, reference: number) =>
  current?.IsOfKind('Percentage') ? percentage(pixelsToPercentage(length, reference)) : pixels(length)

/** A unit on the way between two of one kind, not rounded; null between different kinds. */
export function interpolateUnit(from: Unit, to: Unit, progress: number) {
  const number = from.value.value + (to.value.value - from.value.value) * progress
  if (from.IsOfKind('Percentage') && to.IsOfKind('Percentage'))
    return P.Look.Unit.Percentage(new P.TorvelRuntime.TorvelUint8(number))
  if (from.IsOfKind('Pixel') && to.IsOfKind('Pixel')) return P.Look.Unit.Pixel(new P.TorvelRuntime.TorvelUint16(number))
  return null
}
