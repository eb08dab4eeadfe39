import { expect, test } from 'vitest'
import { animationProgress } from './easing.ts'
import { TimingFunction } from './kinds.ts'

test.each([
  [TimingFunction.Ease, 0.8024],
  [TimingFunction.EaseIn, 0.3154],
  [TimingFunction.EaseOut, 0.6846],
  [TimingFunction.EaseInOut, 0.5],
  [TimingFunction.Linear, 0.5],
])('timing function %i returns %f at half of the duration', (timingFunction, half) => {
  const times = [-5, 100, 150, 200, 900]
  const progress = times.map(now => animationProgress({ start: 100, end: 200, timingFunction }, now))
  for (const [index, expected] of [0, 0, half, 1, 1].entries()) expect(progress[index]).toBeCloseTo(expected, 4)
})

test('completes an animation without duration at once', () => {
  expect(animationProgress({ start: 100, end: 100 }, 100)).toBe(1)
})
