import '#ui/styles/index.css'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '#ui/testing.ts'
import NumberInput from './NumberInput.vue'
import SearchBar from './SearchBar.vue'
import TextArea from './TextArea.vue'
import TextInput from './TextInput.vue'

test.each([
  ['a text input', TextInput, {}, true],
  ['a text input edited in place', TextInput, { variant: 'masked' }, false],
  ['a text area', TextArea, {}, true],
  ['a search bar', SearchBar, {}, false],
  ['a number input', NumberInput, { modelValue: 4 }, false],
])('marks a valid value only in framed text fields: %s', async (_, field, props, isMarked) => {
  const { find } = await mount(field, props)
  const frame = find('.input-frame')!
  await userEvent.type(find('.input-frame__field')!, '7')
  await userEvent.tab()
  const probe = frame.appendChild(document.createElement('i'))
  probe.style.color = 'var(--ui-success)'
  await Promise.all(frame.getAnimations().map(({ finished }) => finished))
  expect(getComputedStyle(frame).borderTopColor === getComputedStyle(probe).color).toBe(isMarked)
})
