import { expect, test } from 'vitest'
import type * as P from '#protocol'
import { interpolateUnit, percentage, pixels, pixelsToMatchingUnit, pixelsToPercentage, unitToPixels } from './units.ts'

const shown = (unit: P.Look.Unit | null) => unit && `${unit.value.value}${unit.IsOfKind('Pixel') ? 'px' : '%'}`

test('converts between pixels and percentages of a reference length', () => {
  expect([unitToPixels(percentage(25), 360), unitToPixels(pixels(25), 360)]).toEqual([90, 25])
  expect([pixelsToPercentage(37, 200), pixelsToPercentage(500, 200), pixelsToPercentage(5, 0)]).toEqual([19, 100, 0])
})

test.each([
  [percentage(1), 123.6, 400, '31%'],
  [pixels(1), 123.6, 400, '124px'],
  [null, 123.6, 400, '124px'],
  [pixels(1), -25, 400, '0px'],
  [null, 70_000, 400, '65535px'],
  [percentage(1), -25, 400, '0%'],
  [percentage(1), 25, 0, '0%'],
  [null, Number.NaN, 0, '0px'],
])('keeps the unit of a length and limits it to the storable range', (current, length, reference, expected) => {
  expect(shown(pixelsToMatchingUnit(current, length, reference))).toBe(expected)
})

test('interpolates only between units of the same kind', () => {
  expect(shown(interpolateUnit(pixels(10), pixels(20), 0.25))).toBe('12.5px')
  expect(interpolateUnit(pixels(10), percentage(50), 0.25)).toBeNull()
})
