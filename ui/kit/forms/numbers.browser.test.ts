import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import HeadlessNumberInput from './HeadlessNumberInput.vue'
import NumberInput from './NumberInput.vue'

test.each([
  ['an unstyled number field', HeadlessNumberInput],
  ['a framed number field', NumberInput],
])('a comma typed into %s becomes a decimal point, which can be undone', async (_what, component) => {
  const { find } = await mount(component, { modelValue: 20, min: 0, max: 100 })
  const field = find<HTMLInputElement>('input')!
  await userEvent.click(field)
  await userEvent.keyboard('2,6,')
  expect(field.value).toBe('2.6')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(field.value).toBe('20')
})
