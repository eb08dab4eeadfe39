import '#ui/styles/index.css'
import { expect, test, vi } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { page, userEvent } from 'vitest/browser'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import { ColorUtil } from '../base/colorUtil.ts'
import { virtualElementAtPoint } from '../surfaces/anchor.ts'
import ColorPickerBase from './accent/ColorPickerBase.vue'
import ColorPickerPopup from './accent/ColorPickerPopup.vue'
import PopupColorPicker from './accent/PopupColorPicker.vue'
import ColorPickerWithTrigger from './look/ColorPickerWithTrigger.vue'

const frame = () => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
/** Drags from the first spot to the last, as a mouse does, including the final click. Spots are relative to `area`. */
async function drag(from: HTMLElement, area: HTMLElement, ...spots: [x: number, y: number][]) {
  const { left, top } = area.getBoundingClientRect()
  const at = ([x, y]: [number, number]) => ({ clientX: left + x, clientY: top + y, bubbles: true, pointerId: 1 })
  from.dispatchEvent(new PointerEvent('pointerdown', at(spots[0]!)))
  for (const spot of spots.slice(1)) area.dispatchEvent(new PointerEvent('pointermove', at(spot)))
  area.dispatchEvent(new PointerEvent('pointerup', at(spots.at(-1)!)))
  area.dispatchEvent(new MouseEvent('click', at(spots.at(-1)!)))
  await nextTick()
}

async function accentPicker(props = {}) {
  const onInput = vi.fn()
  const { find, root } = await mount(ColorPickerBase, { hue: 200, saturation: 0, luminosity: 0, onInput, ...props })
  root.style.width = '20rem'
  const field = (label: string) => find<HTMLInputElement>(`[aria-label="${label}"]`)!
  return { onInput, find, field, mode: (name: string) => userEvent.selectOptions(find('select')!, name) }
}

test('keeps the distance between handle and pointer, and applies the end of a drag at once', async () => {
  const { find, onInput } = await accentPicker()
  const plane = find('.color-picker-base__head')!
  const { width, height } = plane.getBoundingClientRect()
  // Black without saturation is in the bottom left corner. The handle is grabbed five pixels off its center.
  await drag(find('[role=slider]')!, plane, [5, height + 5], [30, 30], [width / 2 + 5, height / 2 + 5])
  expect(onInput.mock.calls).toEqual([[{ hue: 200, saturation: 50, luminosity: 50 }]])
  await frame()
  expect(onInput).toHaveBeenCalledTimes(1)
})

test('a click selects either end of a scale, and arrow keys change its value', async () => {
  const { field, find, onInput } = await accentPicker()
  const scale = find('.color-picker-scale')!
  const { left, right, top } = scale.getBoundingClientRect()
  const click = (clientX: number) => scale.dispatchEvent(new MouseEvent('click', { clientX, clientY: top }))
  click(right)
  expect(onInput.mock.lastCall![0].hue).toBe(360)
  click(left)
  expect(onInput.mock.lastCall![0].hue).toBe(0)
  field('Hue').focus()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  expect(onInput.mock.lastCall![0].hue).toBe(2)
})

test('makes a hue that is typed on black visible, and reads an empty field as 0', async () => {
  const { field, mode, onInput } = await accentPicker()
  await mode('HSL')
  const hue = () => document.querySelector<HTMLInputElement>('input[name=hue]')!
  await userEvent.fill(hue(), '120')
  expect(onInput).toHaveBeenLastCalledWith({ hue: 120, saturation: 1, luminosity: 1 })
  await userEvent.fill(hue(), '999')
  expect(onInput).toHaveBeenCalledTimes(1)
  await userEvent.fill(document.querySelector('input[name=saturation]')!, '')
  expect(onInput).toHaveBeenLastCalledWith({ hue: 120, saturation: 0, luminosity: 1 })

  await mode('Hex')
  await userEvent.fill(field('Hex Value'), 'ab')
  await userEvent.keyboard('{Enter}')
  expect(onInput).toHaveBeenCalledTimes(2)
  await userEvent.fill(field('Hex Value'), 'abc')
  await userEvent.keyboard('{Enter}')
  expect(field('Hex Value').value).toBe('aabbcc')
})

test('keeps a typed accent color exactly, and rounds only the displayed numbers', async () => {
  const changed = vi.fn()
  const { find } = await mount(PopupColorPicker, { 'onUpdate:modelValue': changed })
  const type = (name: string, text: string) => userEvent.fill(find(`input[name=${name}]`)!, text)
  const latest = () => ColorUtil.toRGB(changed.mock.lastCall![0])
  await type('red', '200')
  await type('green', '150')
  await type('blue', '100')
  expect(latest()).toBe('rgb(200, 150, 100)')

  await userEvent.selectOptions(find('select')!, 'Hex')
  await type('hex-value', '4a81ad')
  await userEvent.keyboard('{Enter}')
  expect(latest()).toBe('rgb(74, 129, 173)')
  await userEvent.selectOptions(find('select')!, 'HSL')
  const shown = [...document.querySelectorAll<HTMLInputElement>('.hsl-input input')].map(({ value }) => value)
  expect(shown).toEqual(['207', '40', '48'])
})

test('stops pointer and drag events from leaving the accent picker', async () => {
  const { find } = await accentPicker()
  const listener = vi.fn()
  for (const type of ['click', 'pointerdown', 'mousedown', 'touchstart', 'dragstart', 'drag']) {
    find('.color-picker-base')!.parentElement!.addEventListener(type, listener)
    find('select')!.dispatchEvent(new Event(type, { bubbles: true }))
  }
  expect(listener).not.toHaveBeenCalled()
})

test.each([1200, 600])('closes the accent picker on the first press outside (%i pixels)', async width => {
  await page.viewport(width, 700)
  const picker = ref<{ focus(): void } | null>(null)
  const anchor = virtualElementAtPoint({ x: 300, y: 100 })
  const { find } = await mount({ render: () => h(ColorPickerPopup, { ref: picker, anchor }) })
  picker.value!.focus()
  await expect.poll(() => find('.color-plane')).toBeTruthy()
  // An immediate second click would count as a double click.
  await new Promise(resolve => setTimeout(resolve, 300))
  await userEvent.click(find('.color-plane')!)
  await userEvent.click(document.documentElement, { position: { x: width - 5, y: 5 } })
  await expect.poll(() => find('.color-plane')).toBeNull()
})

test('edits a look color in a popover, where Escape closes an open select first', async () => {
  const { Blue, Color, Green, Opacity, Red } = P.Look
  const changed = vi.fn()
  const modelValue = new Color(new Red(96), new Green(162), new Blue(214), new Opacity(70))
  // The popover fits neither above nor below its button.
  await page.viewport(1200, 420)
  const { find, root } = await mount(ColorPickerWithTrigger, { modelValue, 'onUpdate:modelValue': changed })
  root.style.paddingTop = '200px'
  await userEvent.click(find('button')!)
  await expect.poll(() => find('[aria-label=Opacity]')).toBeTruthy()
  await expect.poll(() => find('.color-picker')!.getBoundingClientRect().top).toBeGreaterThan(0)
  find('[aria-label=Opacity]')!.focus()
  await userEvent.keyboard('{ArrowRight}')
  expect(changed.mock.lastCall![0].opacity.value).toBe(71)

  await userEvent.click(find('.color-picker .select-menu__trigger')!)
  await expect.poll(() => find('[role=listbox]')).toBeTruthy()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => find('[role=listbox]')).toBeNull()
  expect(find('.color-picker')).toBeTruthy()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => find('.color-picker')).toBeNull()
})
