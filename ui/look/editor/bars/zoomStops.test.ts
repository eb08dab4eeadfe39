import { expect, it } from 'vitest'
import { adjacentZoomStop, formatZoom } from './zoomStops.ts'

it('steps from the closest stop, or from the lower one on a tie, and ends at the outermost stops', () => {
  const steps = [1.2, 1.25, 1.3, 0.5, 5, 4.8].map(zoom => [adjacentZoomStop(zoom, -1), adjacentZoomStop(zoom, 1)])
  expect(steps).toEqual([
    [0.75, 1.5],
    [0.75, 1.5],
    [1, 2],
    [null, 0.75],
    [4.5, null],
    [4.5, null],
  ])
  expect(() => adjacentZoomStop(Number.NaN, 1)).toThrow('No stop found.')
})

it('formats a zoom without unnecessary decimals', () => {
  expect([1, 1.5, 0.75, 1.05, 3, 1.2345].map(formatZoom)).toEqual(['1', '1.5', '0.75', '1.05', '3', '1.23'])
})
