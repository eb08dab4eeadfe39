import { expect, test } from 'vitest'
import { placeInColumns } from './masonry.ts'

test.each([
  [
    'uses one column in a narrow list',
    [100, 50],
    100,
    [
      [0, 0],
      [0, 108],
    ],
    158,
  ],
  [
    'adds each picture to the shortest column',
    [200, 50, 60, 10],
    308,
    [
      [0, 0],
      [158, 0],
      [158, 58],
      [158, 126],
    ],
    200,
  ],
  ['returns no places without pictures', [], 500, [], 0],
])('%s', (_, heights, width, places, height) => {
  const placed = placeInColumns(heights, width)
  expect(placed.places.map(({ left, top }) => [left, top])).toEqual(places)
  expect(placed.height).toBe(height)
})
