import { expect, test, vi } from 'vitest'
import { percentage, pixels } from '../values/units.ts'
import { useAnimations } from './animations.ts'
import { box, scene } from './testing.ts'

test('overrides the values of a box during an animation and restores them at the end', () => {
  const look = scene(box(100, 100, {}, box(10, 10)))
  const { activeAnimations, animate, startAnimation } = useAnimations()
  startAnimation(
    look.node(0),
    {
      durationInMS: 1000,
      opacity: { from: 0, to: 1 },
      backgroundColor: { from: 'rgb(0, 0, 0)', to: 'rgb(200, 100, 0)' },
      width: { from: pixels(10), to: pixels(20) },
      height: { from: pixels(100), to: percentage(50) },
      padding: { left: { from: pixels(0), to: pixels(8) } },
    },
    500,
  )
  animate(look.graph, 750)
  look.layout()
  expect(look.node(0).animatedValues).toMatchObject({ opacity: 0.25, backgroundColor: 'rgba(50, 25, 0, 1)' })
  expect([look.node(0).lastWidth, look.node(0).lastHeight, look.node(0).lastContentOffsetX]).toEqual([12.5, 10, 2])
  animate(look.graph, 1700)
  look.layout()
  expect([look.node(0).lastWidth, activeAnimations.size]).toEqual([20, 0])
  animate(look.graph, 1800)
  look.layout()
  expect(look.node(0).lastWidth).toBe(10)
})

test('warns when there is no animation to continue', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(useAnimations().continueAnimation(scene(box(1, 1)).node(), 0)).toBeNull()
  expect(warn).toHaveBeenCalledWith('Attempted to continue non-existent animation.')
  warn.mockRestore()
})
