import { expect, it } from 'vitest'
import { RotationTracker } from './rotationTracker.ts'

const at = (degrees: number) => ({
  x: 50 + 10 * Math.cos((degrees * Math.PI) / 180),
  y: 50 + 10 * Math.sin((degrees * Math.PI) / 180),
})

it('adds up the rotation of the pointer, and snaps only while Shift is held', () => {
  const tracker = new RotationTracker({ x: 50, y: 50 }, at(0), 0)
  expect(tracker.update(at(52), true)).toBe(45)
  expect(tracker.update(at(52), false)).toBeCloseTo(52)
  for (const degrees of [150, 250, 350]) tracker.update(at(degrees), false)
  expect(tracker.update(at(380), false)).toBeCloseTo(380)
  for (const degrees of [300, 200, 100, 0]) tracker.update(at(degrees), false)
  expect(tracker.update(at(-10), false)).toBeCloseTo(-10)
})
