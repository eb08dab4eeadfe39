import '#ui/styles/index.css'
import { nextTick } from 'vue'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { defaultGradientStopColor } from '../../values/defaults.ts'
import type { GradientStop } from '../../values/gradients.ts'
import { degrees, percentage } from '../../values/units.ts'
import { edit as editBox } from '../testing.ts'
import BackgroundInput from './BackgroundInput.vue'

const edit = async (display?: P.Look.Display) => (await editBox(BackgroundInput, display)).display
function stopsOf({ background }: P.Look.Display): GradientStop[] {
  if (!background?.IsOfKind('Gradient')) throw new Error('There is no gradient.')
  return background.value.value.stops!.values
}
const places = (display: P.Look.Display) => stopsOf(display).map(({ stop }) => stop)
const button = (name: string) => page.getByRole('button', { name, exact: true })
const bar = () => button('Add Stop')

/**
 * Presses a marker, moves it to several positions on the bar, and releases it. Positions are shares of the bar's width.
 */
async function drag(index: number, ...parts: number[]) {
  const { left, width } = bar().element().getBoundingClientRect()
  const marker = button('Color').elements()[index]!
  const start = marker.getBoundingClientRect()
  const point = (type: string, clientX: number) =>
    marker.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX, pointerId: 1 }))
  point('pointerdown', start.left + start.width / 2)
  for (const part of parts) {
    await nextTick()
    point('pointermove', left + part * width)
  }
  await nextTick()
  point('pointerup', 0)
  await nextTick()
}

test('a new kind of background keeps the colors', async () => {
  const display = await edit()
  await expect.element(button('Solid Color')).toHaveAttribute('aria-pressed', 'true')
  await expect.element(button('Image (Coming Soon!)')).toBeDisabled()
  await button('Radial Gradient').click()
  const [first, second] = stopsOf(display)
  await button('Solid Color').click()
  expect(display.background).toEqual(P.Look.Background.Solid(first!.color!))
  expect(first!.color).not.toEqual(second!.color)
})

test('a color that is being typed is applied when assistive technology clicks another kind', async () => {
  const display = await edit()
  await userEvent.fill(page.getByRole('spinbutton', { name: 'Red' }), '7')
  ;(button('Radial Gradient').element() as HTMLElement).click()
  await nextTick()
  expect(stopsOf(display)[0]!.color!.red.value).toBe(7)
})

test('a click adds a stop at the pointer, and stops can be dragged past each other', async () => {
  const display = await edit()
  await button('Linear Gradient').click()
  const [first, last] = stopsOf(display)
  await bar().click()
  expect(places(display)).toEqual([0, 50, 100].map(percentage))
  expect(stopsOf(display)[1]!.color).toEqual(defaultGradientStopColor())

  await drag(0, 0.02)
  expect(places(display)).toEqual([0, 50, 100].map(percentage))
  await drag(0, 0.3, 0.6, 0.8)
  expect(places(display)).toEqual([50, 80, 100].map(percentage))
  expect(stopsOf(display).map(({ color }) => color)).toEqual([defaultGradientStopColor(), first!.color, last!.color])
  await drag(1, 2)
  expect(places(display)).toEqual([50, 100, 100].map(percentage))
})

test('a dragged angle stays below a full turn', async () => {
  const display = await edit()
  await button('Conic Gradient').click()
  expect(places(display)).toEqual([0, 360].map(degrees))
  await drag(1, 0.5, 2)
  expect(places(display)).toEqual([0, 359].map(degrees))
  await button('Rotate 90º Right').click()
  expect(display.background!.value).toMatchObject({ value: { torvelFrom: degrees(90) } })
  expect(places(display)).toEqual([0, 359].map(degrees))
})

test('the color picker of a stop changes its color', async () => {
  const display = await edit()
  await button('Radial Gradient').click()
  const [, second] = stopsOf(display)
  await button('Color').first().click()
  await userEvent.fill(page.getByRole('spinbutton', { name: 'Red' }), '7')
  await userEvent.keyboard('{Enter}')
  expect(stopsOf(display)[0]!.color!.red.value).toBe(7)
  expect(stopsOf(display)[1]).toBe(second)
})
