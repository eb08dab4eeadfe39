import { defineComponent, h, nextTick, onErrorCaptured, ref } from 'vue'
import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import SearchBar from './SearchBar.vue'
import TextArea from './TextArea.vue'
import TextInput from './TextInput.vue'
import { hasUnsavedText } from './unsavedTexts.ts'

/** Mounts a field whose parent stores the emitted text. */
async function open(field: typeof TextInput | typeof TextArea | typeof SearchBar, props: Record<string, unknown> = {}) {
  const value = ref('Ann')
  const emitted: string[] = []
  const Owner = defineComponent(
    () => () =>
      h(field as typeof TextInput, {
        ...props,
        modelValue: value.value,
        'onUpdate:model-value': (text: string) => {
          emitted.push(text)
          value.value = text
        },
      }),
  )
  const { find } = await mount(Owner)
  const box = find<HTMLInputElement>('input, textarea')!
  const act = async (...events: string[]) => {
    for (const event of events) {
      if (event === 'focus') box.focus()
      else if (event === 'blur') box.blur()
      else box.dispatchEvent(new Event(event, { bubbles: true }))
      await nextTick()
      await nextTick()
    }
  }
  const write = async (text: string, ...events: string[]) => {
    await act('focus')
    box.value = text
    await act('input', ...events)
  }
  return { box, value, emitted, act, write, find }
}

test.each([
  ['a text input trims the text on change', TextInput, {}, ['Bo']],
  ['a text area emits all blanks', TextArea, {}, [' Bo ']],
  ['a text input can emit the text unchanged on each input', TextInput, { updateOn: 'input' }, [' Bo ']],
  ['a text input does not emit an invalid text', TextInput, { validate: () => false }, []],
])('%s', async (_, field, props, expected) => {
  const { write, emitted } = await open(field, props)
  await write(' Bo ', 'change')
  expect(emitted).toEqual(expected)
})

test('a search bar emits the text during the composition of a syllable', async () => {
  const { act, emitted, write } = await open(SearchBar)
  await act('compositionstart')
  await write('기')
  await write('김')
  expect(emitted).toEqual(['기', '김'])
})

test('does not show an external change while the user is typing', async () => {
  const { box, value, act, write } = await open(TextInput)
  await write('Bob')
  value.value = 'Cleo'
  await act()
  await nextTick()
  expect(box.value).toBe('Bob')

  await act('change')
  expect(value.value).toBe('Bob')
  value.value = ''
  await nextTick()
  expect(box.value).toBe('')
})

test('emits the text once when the field is removed while the user is typing', async () => {
  const isThere = ref(true)
  const problems: unknown[] = []
  const emitted: string[] = []
  const Owner = defineComponent(() => {
    onErrorCaptured(error => problems.push(error) < 0)
    return () =>
      isThere.value && h(TextInput, { modelValue: 'Ann', 'onUpdate:model-value': (text: string) => emitted.push(text) })
  })
  const box = (await mount(Owner)).find<HTMLInputElement>('input')!
  box.value = 'Bo '
  box.dispatchEvent(new Event('input'))
  isThere.value = false
  await nextTick()
  box.dispatchEvent(new Event('change'))
  expect([problems, emitted]).toEqual([[], ['Bo']])
})

test.each([
  ['blurred', 'blur'],
  ['confirmed', 'keydown'],
])('emits an unsaved text again when the field is %s', async (_, type) => {
  const { box, emitted, act } = await open(TextInput, { unsaved: true })
  await act('focus')
  box.dispatchEvent(new KeyboardEvent(type, { key: 'Enter' }))
  expect(emitted).toEqual(['Ann'])
})

test('keeps an invalid text and marks it until a valid one is typed', async () => {
  const { box, value, write } = await open(TextInput, { validate: (text: string) => text !== '' })
  await write('', 'change', 'blur')
  expect([box.value, box.getAttribute('aria-invalid'), value.value]).toEqual(['', 'true', 'Ann'])
  await write('Bo', 'change', 'blur')
  expect([box.value, box.getAttribute('aria-invalid'), value.value]).toEqual(['Bo', null, 'Bo'])
})

test('shows and hides a password', async () => {
  const { box, find } = await open(TextInput, { type: 'password' })
  for (const type of ['text', 'password']) {
    find('button')!.click()
    await nextTick()
    expect(box.type).toBe(type)
  }
})

test.each([
  ['in a form, from the first input', {}, [false, true, true]],
  ['in a field that saves by itself, only while typing', { unsaved: false }, [false, true, false]],
  ['that could not be saved, until it is empty', { unsaved: true }, [true, true, true]],
])('counts as unsaved: a text %s', async (_, props, expected) => {
  const { act, write } = await open(TextInput, props)
  const states = [hasUnsavedText()]
  await write('Bo')
  states.push(hasUnsavedText())
  await act('change')
  expect([...states, hasUnsavedText()]).toEqual(expected)
  await write('', 'change')
  expect(hasUnsavedText()).toBe(false)
})
