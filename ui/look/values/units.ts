import * as P from '#protocol'

type Unit = P.Look.Unit
/** Kinds are compared by number, since a scene converts thousands of lengths in each frame. */
const PERCENTAGE = P.Look.Unit.TorvelKind.Percentage

/** Rounds and limits a number to the range of its protocol type: a stored −25 would be read as 231. */
const roundAndClamp = (number: number, most: number) => Math.min(Math.max(Math.round(number) || 0, 0), most)

export const percentage = (number: number): Unit =>
  P.Look.Unit.Percentage(new P.TorvelRuntime.TorvelUint8(roundAndClamp(number, 100)))
export const pixels = (number: number): Unit =>
  P.Look.Unit.Pixel(new P.TorvelRuntime.TorvelUint16(roundAndClamp(number, 65_535)))
export const degrees = (number: number) => new P.Look.Degrees(roundAndClamp(number, 65_535))

/** Converts a unit to pixels. The reference is the length of 100 %. */
export const unitToPixels = ({ kind, value }: Unit, reference: number) =>
  kind === PERCENTAGE ? (value.value / 100) * reference : value.value

export const pixelsToPercentage = (length: number, reference: number) =>
  reference ? roundAndClamp((length / reference) * 100, 100) : 0

/** Converts a length to the unit that a field already uses, so that the user's choice of unit is kept. */
export const pixelsToMatchingUnit = (current: Unit | null | undefined, length: number, reference: number) =>
  current?.IsOfKind('Percentage') ? percentage(pixelsToPercentage(length, reference)) : pixels(length)

/** Interpolates between two units of the same kind, without rounding. Returns null for different kinds. */
export function interpolateUnit(from: Unit, to: Unit, progress: number) {
  const number = from.value.value + (to.value.value - from.value.value) * progress
  if (from.IsOfKind('Percentage') && to.IsOfKind('Percentage'))
    return P.Look.Unit.Percentage(new P.TorvelRuntime.TorvelUint8(number))
  if (from.IsOfKind('Pixel') && to.IsOfKind('Pixel')) return P.Look.Unit.Pixel(new P.TorvelRuntime.TorvelUint16(number))
  return null
}
