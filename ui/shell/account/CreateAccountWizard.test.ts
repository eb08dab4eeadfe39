import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { mount, translate } from '#ui/testing.ts'
import CreateAccountWizard from './CreateAccountWizard.vue'

test('shows the spinner in a submit button that the browser has translated', async () => {
  const pinia = createPinia()
  setActivePinia(pinia)
  useAccountStore().createAccount = () => new Promise(() => {})
  const { find } = await mount(CreateAccountWizard, {}, { pinia })
  const name = find<HTMLInputElement>('input')!
  name.value = 'Rose'
  name.dispatchEvent(new Event('input'))
  await nextTick()
  translate(find('[type=submit]')!)
  find('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
  await nextTick()
  expect(find('.spinner')).toBeTruthy()
})
