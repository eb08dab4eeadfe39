import { expect, it } from 'vitest'
import { thumbOf } from './scrollbars.ts'

it('sizes and positions the thumb according to the scroll position', () => {
  expect(thumbOf(100, 100, 400, 150)).toEqual({ start: 37.5, length: 25 })
  expect(thumbOf(100, 100, 10_000, 9_900)).toEqual({ start: 80, length: 20 })
  expect(thumbOf(100, 100, 100, 0)).toEqual({ start: 0, length: 100 })
})
