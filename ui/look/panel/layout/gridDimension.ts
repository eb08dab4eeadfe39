import * as P from '#protocol'
import { LocatedError } from '#client/util/errors.ts'
import { pixels } from '../../values/units.ts'

const { GridDimension, GridDimensionList } = P.Look
type Dimension = P.Look.GridDimension
type DimensionKind = Dimension['is']

export const fraction = (parts: number) => GridDimension.Fraction(new P.TorvelRuntime.TorvelUint8(parts))
/** Returns the default columns or rows of a new grid. */
export const defaultTracks = () => new GridDimensionList([fraction(1)])

/** Returns the length of a track, if it has one. */
export const unitOf = (dimension: Dimension) =>
  dimension.IsOfKind('AutoFill') || dimension.IsOfKind('AutoFit') || dimension.IsOfKind('Unit')
    ? dimension.value
    : undefined
export const fractionOf = (dimension: Dimension) => (dimension.IsOfKind('Fraction') ? dimension.value.value : undefined)

/** Converts a track to another kind. The length is kept if the new kind has one, too. */
export function convertToKind(dimension: Dimension, kind: DimensionKind) {
  if (kind === 'Auto') return GridDimension.Auto()
  return kind === 'Fraction'
    ? fraction(fractionOf(dimension) ?? 1)
    : GridDimension[kind](unitOf(dimension) ?? pixels(50))
}

const refuse = (place: 'fraction' | 'unit') =>
  new LocatedError(
    `GridDimensionInput/${place}`,
    `Attempted to assign a ${place} to a dimension kind that does not accept a ${place}.`,
  )
export function withFraction(dimension: Dimension, parts: number) {
  if (!dimension.IsOfKind('Fraction')) throw refuse('fraction')
  return fraction(parts)
}
export function withUnit(dimension: Dimension, unit: P.Look.Unit) {
  const { is: kind } = dimension
  if (kind === 'Auto' || kind === 'Fraction') throw refuse('unit')
  return GridDimension[kind](unit)
}
