import { expect, it } from 'vitest'
import { angleBetweenPoints } from './angles.ts'

it('measures angles clockwise from straight up', () => {
  const around = [
    [0, -1],
    [1, 0],
    [0, 1],
    [-1, 0],
  ] as const
  expect(around.map(([x, y]) => angleBetweenPoints({ x: 0, y: 0 }, { x, y }))).toEqual([0, 90, 180, 270])
})
