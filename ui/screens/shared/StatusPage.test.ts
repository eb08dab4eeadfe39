import { expect, test } from 'vitest'
import { mount, translate } from '#ui/testing.ts'
import StatusPage from './StatusPage.vue'

test('shows a spinner in a busy button that the browser has translated', async () => {
  const action = { title: 'Retry', run() {} }
  const { find, set } = await mount(StatusPage, { heading: 'Failed', actions: [action] })
  translate(find('button')!)
  await set({ actions: [{ ...action, busy: true }] })
  expect(find('.spinner')).toBeTruthy()
})
