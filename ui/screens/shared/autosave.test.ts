import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, h, nextTick, ref } from 'vue'
import * as P from '#protocol'
import { hasUnsavedText } from '#ui/kit/forms/unsavedTexts.ts'
import { mount } from '#ui/testing.ts'
import NameDescriptionFields from './NameDescriptionFields.vue'
import { useAutosavedText } from './autosave.ts'

const addErrorAlert = vi.fn()
vi.mock('#client/stores/alert.ts', () => ({ useAlertStore: () => ({ addErrorAlert }) }))
vi.spyOn(console, 'error').mockImplementation(() => {})

beforeEach(() => {
  setActivePinia(createPinia())
  addErrorAlert.mockReset()
})

function open(save: (text: string) => Promise<unknown>) {
  const stored = ref('Ann')
  const spy = vi.fn(save)
  const field = effectScope().run(() => useAutosavedText(() => stored.value, spy))!
  return { stored, field, save: spy }
}
const settle = () => new Promise(resolve => setTimeout(resolve))

test('does not send an unchanged text', async () => {
  const { field, save } = open(async () => {})
  field.text = 'Ann'
  await settle()
  expect(save).not.toHaveBeenCalled()
})

test('keeps a refused text and shows an alert', async () => {
  const { field, stored } = open(async () => {
    throw new Error('refused')
  })
  field.text = 'Bea'
  await settle()
  expect([field.text, stored.value]).toEqual(['Bea', 'Ann'])
  expect(addErrorAlert).toHaveBeenCalledOnce()
})

test('shows an alert when the connection is lost, and saves the text on the next try', async () => {
  const { field, stored, save } = open(async next => {
    if (save.mock.calls.length === 1) throw P.CONNECTION_CLOSED
    stored.value = next
  })
  field.text = 'Bea'
  await settle()
  expect(addErrorAlert).toHaveBeenCalledWith('Error', 'The connection was lost before the server responded.')
  stored.value = 'Cleo'
  await nextTick()
  expect(field).toMatchObject({ text: 'Bea', isUnsaved: true })
  expect(await field.flush()).toBe(true)
  expect([field.text, stored.value, field.isUnsaved]).toEqual(['Bea', 'Bea', false])
})

test('counts a text as unsaved until the server has responded', async () => {
  let answer = () => {}
  const { field } = open(() => new Promise<void>(resolve => (answer = resolve)))
  field.text = 'Bea'
  await settle()
  const states = [hasUnsavedText()]
  answer()
  await settle()
  expect([...states, hasUnsavedText()]).toEqual([true, false])
})

test('shows changes by others, except while a text is being saved', async () => {
  let answer = () => {}
  const { field, stored } = open(async next => {
    await new Promise<void>(resolve => {
      answer = resolve
    })
    stored.value = next
  })
  stored.value = 'Cleo'
  await nextTick()
  expect(field.text).toBe('Cleo')
  field.text = 'Bea'
  await nextTick()
  stored.value = 'Dora'
  await nextTick()
  expect(field.text).toBe('Bea')
  answer()
  await settle()
  expect([field.text, stored.value]).toEqual(['Bea', 'Bea'])
})

test('ignores surrounding blanks in a form, and resends an unsaved text when its field is left again', async () => {
  const { field, save } = open(async () => {
    throw P.CONNECTION_CLOSED
  })
  const { find } = await mount(() =>
    h(NameDescriptionFields, {
      name: 'Owner',
      namePlaceholder: '',
      description: field.text,
      descriptionPlaceholder: '',
      updateOn: 'change',
      unsaved: field.isUnsaved,
      'onUpdate:description': (text: string) => (field.text = text),
    }),
  )
  const box = find<HTMLTextAreaElement>('textarea')!
  async function leave(text: string) {
    box.focus()
    if (box.value !== text) {
      box.value = text
      for (const event of ['input', 'change']) box.dispatchEvent(new Event(event))
    }
    box.blur()
    await settle()
  }
  await leave('Ann ')
  await leave('Bea ')
  await leave('Bea')
  expect(save.mock.calls).toEqual([['Bea'], ['Bea']])
})
