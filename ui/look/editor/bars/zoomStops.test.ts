import { expect, it } from 'vitest'
import { stopBeside, zoomText } from './zoomStops.ts'

it('steps from the closest stop, on a tie from the lower one, and ends at the outermost', () => {
  const steps = [1.2, 1.25, 1.3, 0.5, 5, 4.8].map(zoom => [stopBeside(zoom, -1), stopBeside(zoom, 1)])
  expect(steps).toEqual([
    [0.75, 1.5],
    [0.75, 1.5],
    [1, 2],
    [null, 0.75],
    [4.5, null],
    [4.5, null],
  ])
  expect(() => stopBeside(Number.NaN, 1)).toThrow('No stop found.')
})

it('writes a zoom with the decimals that it needs', () => {
  expect([1, 1.5, 0.75, 1.05, 3, 1.2345].map(zoomText)).toEqual(['1', '1.5', '0.75', '1.05', '3', '1.23'])
})
