import { defineComponent, h, nextTick, onErrorCaptured, ref } from 'vue'
import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import SearchBar from './SearchBar.vue'
import TextArea from './TextArea.vue'
import TextInput from './TextInput.vue'
import { hasUnsavedText } from './unsavedTexts.ts'

/** A field whose owner keeps what it is told. */
async function open(field: typeof TextInput | typeof TextArea | typeof SearchBar, props: Record<string, unknown> = {}) {
  const value = ref('Ann')
  const told: string[] = []
  const Owner = defineComponent(
    () => () =>
      h(field as typeof TextInput, {
        ...props,
        modelValue: value.value,
        'onUpdate:model-value': (text: string) => {
          told.push(text)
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
  return { box, value, told, act, write, find }
}

test.each([
  ['a text input trims what is done', TextInput, {}, ['Bo']],
  ['a text area hands over every blank', TextArea, {}, [' Bo ']],
  ['a text is handed over as it is typed', TextInput, { updateOn: 'input' }, [' Bo ']],
  ['a refused text is not handed over', TextInput, { validate: () => false }, []],
])('%s', async (_, field, props, expected) => {
  const { write, told } = await open(field, props)
  await write(' Bo ', 'change')
  expect(told).toEqual(expected)
})

test('a search hears a syllable that is still being put together', async () => {
  const { act, told, write } = await open(SearchBar)
  await act('compositionstart')
  await write('기')
  await write('김')
  expect(told).toEqual(['기', '김'])
})

test('a value from elsewhere waits until nobody writes', async () => {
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

test('a field that is taken away while somebody writes in it hands over the text, once', async () => {
  const isThere = ref(true)
  const problems: unknown[] = []
  const told: string[] = []
  const Owner = defineComponent(() => {
    onErrorCaptured(error => problems.push(error) < 0)
    return () =>
      isThere.value && h(TextInput, { modelValue: 'Ann', 'onUpdate:model-value': (text: string) => told.push(text) })
  })
  const box = (await mount(Owner)).find<HTMLInputElement>('input')!
  box.value = 'Bo '
  box.dispatchEvent(new Event('input'))
  isThere.value = false
  await nextTick()
  box.dispatchEvent(new Event('change'))
  expect([problems, told]).toEqual([[], ['Bo']])
})

test.each([
  ['left', 'blur'],
  ['confirmed', 'keydown'],
])('a text that could not be saved is handed over again when the field is %s', async (_, type) => {
  const { box, told, act } = await open(TextInput, { unsaved: true })
  await act('focus')
  box.dispatchEvent(new KeyboardEvent(type, { key: 'Enter' }))
  expect(told).toEqual(['Ann'])
})

test('a refused text stays and is marked until a better one is written', async () => {
  const { box, value, write } = await open(TextInput, { validate: (text: string) => text !== '' })
  await write('', 'change', 'blur')
  expect([box.value, box.getAttribute('aria-invalid'), value.value]).toEqual(['', 'true', 'Ann'])
  await write('Bo', 'change', 'blur')
  expect([box.value, box.getAttribute('aria-invalid'), value.value]).toEqual(['Bo', null, 'Bo'])
})

test('a password can be read for a moment', async () => {
  const { box, find } = await open(TextInput, { type: 'password' })
  for (const type of ['text', 'password']) {
    find('button')!.click()
    await nextTick()
    expect(box.type).toBe(type)
  }
})

test.each([
  ['in a form is lost with the page', {}, [false, true, true]],
  ['that saves itself is lost until it is left', { unsaved: false }, [false, true, false]],
  ['that could not be saved is lost', { unsaved: true }, [true, true, true]],
])('a text %s', async (_, props, expected) => {
  const { act, write } = await open(TextInput, props)
  const states = [hasUnsavedText()]
  await write('Bo')
  states.push(hasUnsavedText())
  await act('change')
  expect([...states, hasUnsavedText()]).toEqual(expected)
  await write('', 'change')
  expect(hasUnsavedText()).toBe(false)
})
