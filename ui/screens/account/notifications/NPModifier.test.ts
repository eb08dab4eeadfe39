import { getActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type * as P from '#protocol'
import { fillTestStores } from '#client/describe/testing.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { mount } from '#ui/testing.ts'
import NPModifier from './NPModifier.vue'

vi.spyOn(console, 'error').mockImplementation(() => {})

async function open() {
  fillTestStores()
  const store = useAccountStore()
  const account = store.activeAccount!
  const answers: ((failure?: Error) => void)[] = []
  const sent: P.Account.AccountChange[] = []
  store.updateAccount = change => {
    sent.push(change)
    return new Promise((resolve, reject) => {
      answers.push(failure => {
        if (failure) return reject(failure)
        account.applyChange(change)
        resolve(change)
      })
    })
  }
  const { root } = await mount(NPModifier, { creatingEntity: account, query: '' }, { pinia: getActivePinia()! })
  const button = (name: string, within: ParentNode = root) =>
    [...within.querySelectorAll('button')].find(({ textContent }) => textContent === name)!
  const levels = () =>
    [...root.querySelectorAll<HTMLElement>('.np-selector')]
      .filter(({ style }) => style.display !== 'none')
      .map(line => `${line.getAttribute('aria-label')}: ${line.querySelector('[aria-current]')!.textContent}`)
      .filter(text => !text.endsWith('None'))
  async function choose(label: string, level: string) {
    button(level, root.querySelector(`[aria-label="${label}"]`)!).click()
    await nextTick()
    await nextTick()
  }
  const settle = () => new Promise(resolve => setTimeout(resolve))
  return { root, sent, answers, button, choose, levels, settle }
}

test('keeps later choices when a response arrives, and resets a refused choice', async () => {
  const { root, sent, answers, button, choose, levels, settle } = await open()
  expect(root.textContent).toContain('You have nothing set to notify you.')
  button('Show All Preferences').click()
  await nextTick()
  await choose('Unfriended', 'Device')
  await choose('Group Added', 'In App')
  const both = ['Unfriended: Device', 'Group Added: In App']
  answers[0]!()
  await settle()
  expect(levels()).toEqual(both)
  answers[1]!()
  await settle()
  expect(levels()).toEqual(both)
  expect(sent.map(({ value }) => [...(value as P.Account.AccountNotificationPreferences)].length)).toEqual([1, 2])

  await choose('Unfriended', 'None')
  answers[2]!(new Error('No connection'))
  await settle()
  expect(levels()).toEqual(both)
  expect(useAlertStore().alerts).toHaveLength(1)
})

test('hides the last active preference as soon as it is switched off', async () => {
  const { root, sent, answers, button, choose, levels, settle } = await open()
  button('View All').click()
  await nextTick()
  await choose('Unfriended', 'Device')
  answers[0]!()
  await settle()
  button('View Active').click()
  await nextTick()
  expect(levels()).toEqual(['Unfriended: Device'])
  await choose('Unfriended', 'None')
  expect(root.textContent).toContain('No Active Preferences')
  expect([...(sent[1]!.value as P.Account.AccountNotificationPreferences)]).toEqual([])
})
