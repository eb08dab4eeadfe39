import { h } from 'vue'
import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import Field from './Field.vue'
import FormWrapper from './FormWrapper.vue'
import SelectMenu from './SelectMenu.vue'
import TextInput from './TextInput.vue'

const GIVEN = { label: 'Name', aside: '3 of 40', hint: 'What others see', error: 'Too short.', required: true }

test('links the label, the error and the hint to the first input', async () => {
  const { find, root } = await mount(Field, GIVEN, {
    slots: { default: () => [h(TextInput), h(SelectMenu, { config: { options: [] }, modelValue: null })] },
  })
  const input = find('input')!
  expect(find<HTMLLabelElement>('label')!.htmlFor).toBe(input.id)
  const explained = input.getAttribute('aria-describedby')!.split(' ')
  expect(explained.map(id => root.querySelector(`[id="${id}"]`)!.textContent)).toEqual([
    'Too short.',
    'What others see',
  ])
  expect(input.getAttribute('aria-invalid')).toBe('true')
  expect(find('.select-menu__trigger')!.getAttribute('aria-labelledby')).toBe(find('label')!.id)
})

test('shows only the label in horizontal orientation', async () => {
  const { el } = await mount(Field, { ...GIVEN, orientation: 'horizontal' })
  expect(el.textContent).toBe('Name*')
})

test('does not submit a form again while it is submitting', async () => {
  const sent: string[] = []
  const { el, find, set } = await mount(FormWrapper, { submitText: 'Save', onSubmit: () => sent.push('sent') })
  const submit = () => el.dispatchEvent(new Event('submit', { cancelable: true }))
  submit()
  await set({ submitting: true })
  submit()
  expect(sent).toEqual(['sent'])
  expect(find<HTMLButtonElement>('button')!.disabled).toBe(true)
})
