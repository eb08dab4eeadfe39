import { defineComponent, h, nextTick, ref } from 'vue'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import HeadlessNumberInput from './HeadlessNumberInput.vue'
import { playerNumbers, toPlayerCount } from './playerCount.ts'

test.each([
  ['25', { min: 0, max: 10 }, '10', 10],
  ['', { min: 0 }, '0', 0],
  ['', { min: 3 }, '3', 3],
  ['-', {}, '0', 0],
  ['2.6', {}, '3', 3],
  ['2.', {}, '2', 2],
  ['007', {}, '7', 7],
  ['2.', { step: 0.5 }, '2.', 2],
  ['2.0', { step: 0.5 }, '2.0', 2],
  ['2.50', { step: 0.5 }, '2.50', 2.5],
  ['.', { step: 0.5 }, '0.', 0],
  ['20.', { step: 0.5, max: 10 }, '10', 10],
  ['2x', { step: 0.5 }, '0', 0],
])('%j with %o is shown as %s', async (typed, props, shown, held) => {
  const value = ref<number | null>(1)
  const { el } = await mount(
    defineComponent(
      () => () =>
        h(HeadlessNumberInput, { ...props, modelValue: value.value, 'onUpdate:modelValue': to => (value.value = to) }),
    ),
  )
  const box = el as HTMLInputElement
  box.value = typed
  box.dispatchEvent(new Event('input'))
  await nextTick()
  expect([box.value, value.value]).toEqual([shown, held])
  box.dispatchEvent(new Event('blur'))
  await nextTick()
  expect(box.value).toBe(String(held))
})

test('a count of players keeps to its bounds', () => {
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
})
