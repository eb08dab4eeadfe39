import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useSavedText } from './saveInPlace.ts'

const addErrorAlert = vi.fn()
vi.mock('#client/stores/alert.ts', () => ({ useAlertStore: () => ({ addErrorAlert }) }))
vi.spyOn(console, 'error').mockImplementation(() => {})

beforeEach(() => {
  setActivePinia(createPinia())
  addErrorAlert.mockReset()
})

function field(save: (text: string) => Promise<unknown>) {
  const stored = ref('Ann')
  const spy = vi.fn(save)
  const text = effectScope().run(() => useSavedText(() => stored.value, spy))!
  return { stored, text, save: spy }
}
const settle = () => new Promise(resolve => setTimeout(resolve))

test('an unchanged text is not sent', async () => {
  const { text, save } = field(async () => {})
  text.value = 'Ann'
  await settle()
  expect(save).not.toHaveBeenCalled()
})

test('a refused text stays, and the user is told', async () => {
  const { text, stored } = field(async () => {
    throw new Error('refused')
  })
  text.value = 'Bea'
  await settle()
  expect([text.value, stored.value]).toEqual(['Bea', 'Ann'])
  expect(addErrorAlert).toHaveBeenCalledOnce()
})

test('a change by somebody else shows, but not over a text that is being saved', async () => {
  let answer = () => {}
  const { text, stored } = field(async next => {
    await new Promise<void>(resolve => {
      answer = resolve
    })
    stored.value = next
  })
  stored.value = 'Cleo'
  await nextTick()
  expect(text.value).toBe('Cleo')
  text.value = 'Bea'
  await nextTick()
  stored.value = 'Dora'
  await nextTick()
  expect(text.value).toBe('Bea')
  answer()
  await settle()
  expect([text.value, stored.value]).toEqual(['Bea', 'Bea'])
})
