import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import HeadlessNumberInput from './HeadlessNumberInput.vue'
import NumberInput from './NumberInput.vue'

test.each([
  ['a bare number', HeadlessNumberInput],
  ['a framed number', NumberInput],
])('one comma is the point of %s, and is undone with it', async (_what, component) => {
  const { find } = await mount(component, { modelValue: 20, min: 0, max: 100 })
  const field = find<HTMLInputElement>('input')!
  await userEvent.click(field)
  await userEvent.keyboard('2,6,')
  expect(field.value).toBe('2.6')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(field.value).toBe('20')
})
