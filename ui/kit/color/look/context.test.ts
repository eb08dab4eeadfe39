import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import * as P from '#protocol'
import { useColorPickerContext } from './context.ts'
import { lookColorToCSS } from './lookColor.ts'

const { Blue, Color, Green, Opacity, Red } = P.Look
const lookColor = (red: number, green: number, blue: number, opacity = 100) =>
  new Color(new Red(red), new Green(green), new Blue(blue), new Opacity(opacity))

function picker(initial: P.Look.Color | null = null) {
  const color = shallowRef(initial)
  const onUpdate = vi.fn((given: P.Look.Color) => void (color.value = given))
  const context = effectScope().run(() =>
    useColorPickerContext({ color, onUpdate, updateStrategy: ref('immediate' as const) }),
  )!
  return { color, context, onUpdate, shown: () => color.value && lookColorToCSS(color.value) }
}

test('starts with pure red if there is no color, and sets a color on the first edit', () => {
  const { context, onUpdate, shown } = picker()
  expect(context.parsedColor.value).toEqual({ hue: 0, saturation: 100, luminosity: 50, opacity: 100 })
  expect(onUpdate).not.toHaveBeenCalled()
  context.opacity.value = 58
  expect(shown()).toBe('rgba(255, 0, 0, 0.58)')
})

test('keeps the hue when the color becomes gray or almost black', async () => {
  const { color, context, shown } = picker(lookColor(96, 162, 214))
  const hue = context.hue.value
  for (const luminosity of [3, 2, 1, 0, 50]) {
    context.luminosity.value = luminosity
    await nextTick()
  }
  context.saturation.value = -10
  await nextTick()
  expect([context.hue.value, context.saturation.value, shown()]).toEqual([hue, 0, 'rgb(128, 128, 128)'])
  color.value = lookColor(10, 10, 10)
  await nextTick()
  expect(context.hue.value).toBe(hue)
})

test.each([
  ['#ABC', true, 'rgba(170, 187, 204, 0.4)'],
  ['#AABBCC', false, 'rgb(170, 187, 204)'],
  ['rgb(1, 2, 3)', true, 'rgba(1, 2, 3, 0.4)'],
  ['rgba(1, 2, 3, 1.5)', false, 'rgb(1, 2, 3)'],
  ['#ABCDE', false, 'rgba(9, 8, 7, 0.4)'],
  ['#', false, 'rgba(9, 8, 7, 0.4)'],
])('parses %s (keeps the opacity: %s)', (text, keepOpacity, expected) => {
  const { context, shown } = picker(lookColor(9, 8, 7, 40))
  context.setColorFromColorString(text, keepOpacity)
  expect(shown()).toBe(expected)
})

test('does not report an unchanged color', () => {
  const { context, onUpdate } = picker(lookColor(96, 162, 214))
  context.setColorFromColorString('#60a2d6', true)
  expect(onUpdate).not.toHaveBeenCalled()
})
