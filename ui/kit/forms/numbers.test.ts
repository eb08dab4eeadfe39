import { defineComponent, h, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import HeadlessNumberInput from './HeadlessNumberInput.vue'
import PlayerCountInput from './PlayerCountInput.vue'
import { playerNumbers, toPlayerCount } from './playerCount.ts'

/** Writes into a field with the value 1 and sends the event, such as that of a key or a paste. */
async function write(text: string, props: object, event: Event) {
  const value = ref<number | null>(1)
  const { el } = await mount(
    defineComponent(
      () => () =>
        h(HeadlessNumberInput, {
          ...props,
          modelValue: value.value,
          'onUpdate:modelValue': to => (value.value = to),
        }),
    ),
  )
  const box = el as HTMLInputElement
  box.value = text
  box.dispatchEvent(event)
  await nextTick()
  return { box, value }
}

test.each([
  ['2', { min: 18 }, '2', 18],
  ['25', { min: 10, max: 100 }, '25', 25],
  ['25', { max: 10 }, '10', 10],
  ['-', {}, '-', 0],
  ['-7', {}, '-7', -7],
  ['-7', { min: 0 }, '-7', 0],
  ['-2', { max: -10 }, '-2', -10],
  ['12.', {}, '12.', 12],
  ['12.6', {}, '12.6', 13],
  ['12.6', { step: 0.5 }, '12.6', 12.6],
  ['00', {}, '00', 0],
  ['9'.repeat(22), {}, '9007199254740991', Number.MAX_SAFE_INTEGER],
  ['', { min: 3 }, '3', 3, [0, 1]],
  ['2x', {}, '0', 0, [0, 1]],
])(
  'typing %j with %o shows %s until the field is blurred',
  async (typed, props, shown, held, selected = [shown.length, shown.length]) => {
    const { box, value } = await write(typed, props, new InputEvent('input', { inputType: 'insertText' }))
    expect([box.value, value.value, box.selectionStart, box.selectionEnd]).toEqual([shown, held, ...selected])
    box.dispatchEvent(new Event('blur'))
    await nextTick()
    expect(box.value).toBe(String(held))
  },
)

test.each([
  ['2', { min: 18 }, 18],
  ['-', {}, 0],
  ['2.6', {}, 3],
  ['2.6', { step: 0.5 }, 2.6],
  ['2,6', {}, 3],
  ['007', {}, 7],
])('pasting %j with %o shows %d at once', async (pasted, props, held) => {
  const { box, value } = await write(pasted, props, new InputEvent('input', { inputType: 'insertFromPaste' }))
  expect([box.value, value.value]).toEqual([String(held), held])
})

test('waits for the end of a composition, and accepts full-width digits', async () => {
  const { box, value } = await write('１２', {}, new InputEvent('input', { isComposing: true }))
  expect([box.value, value.value]).toEqual(['１２', 1])
  box.dispatchEvent(new CompositionEvent('compositionend'))
  expect([box.value, value.value]).toEqual(['12', 12])
  box.value = 'か'
  box.dispatchEvent(new CompositionEvent('compositionend'))
  expect([box.value, value.value]).toEqual(['12', 12])
})

test('limits a number of players to its bounds, and shows the corrected numbers', async () => {
  const { Any, Exact, Range } = P.Variant.PlayerCount
  const uint16 = (value?: number) => (value === undefined ? undefined : new P.TorvelRuntime.TorvelUint16(value))
  const range = (min?: number, max?: number) =>
    Range(new P.Variant.PlayerCountRange({ min: uint16(min), max: uint16(max) }))
  const tidy = (count: P.Variant.PlayerCount) => toPlayerCount(count.is, playerNumbers(count))
  expect(tidy(range(5, 3))).toEqual(range(5, 5))
  expect(tidy(range())).toEqual(range(1, 20))
  expect(tidy(Exact(uint16(25)!))).toEqual(Exact(uint16(20)!))
  expect(toPlayerCount('Range', playerNumbers(Exact(uint16(4)!)))).toEqual(range(4, 4))
  expect(tidy(Any())).toEqual(Any())

  const { root } = await mount(PlayerCountInput, { modelValue: range(5, 3) })
  expect([...root.querySelectorAll('input')].map(({ value }) => value)).toEqual(['5', '5'])
})
