import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAuthStore } from '#client/session/auth.ts'
import { mount } from '#ui/testing.ts'
import Activate from './Activate.vue'
import GuestOneTimeCode from './GuestOneTimeCode.vue'
import GuestRetry from './GuestRetry.vue'
import MustActivate from './MustActivate.vue'
import ResendActivation from './ResendActivation.vue'

const PAGES = { Activate, GuestOneTimeCode }
const pinia = createPinia()
const sent = vi.fn()
const settle = async () => {
  for (let i = 0; i < 10; i++) await nextTick()
}
beforeEach(() => {
  setActivePinia(pinia)
  sent.mockReset()
  const auth = useAuthStore()
  auth.$reset()
  for (const method of ['activateAccount', 'signInWithOneTimeCode', 'resendActivation'] as const)
    auth[method] = async (...values: string[]) => sent(...values)
})

async function open(screen: object, path = '/') {
  const page = await mount(screen, {}, { pinia, path })
  await settle()
  const button = (name: string) =>
    [...page.root.querySelectorAll('button')].find(({ textContent }) => textContent!.trim() === name)!
  return {
    ...page,
    button,
    text: () => page.root.textContent!,
    async press(name: string) {
      button(name).click()
      await settle()
    },
  }
}

test.each<[keyof typeof PAGES, string, string | string[]]>([
  ['Activate', 'token=1', 'An email address was missing from this activation request.'],
  ['Activate', 'email=ann@example.org', 'An activation token was missing from this activation request.'],
  ['Activate', 'email=ann%2540example.org&token=1', ['ann@example.org', '1']],
  ['GuestOneTimeCode', 'token=1', 'An email address was not found.'],
  ['GuestOneTimeCode', 'email=ann@example.org', 'A one time code was not found.'],
  ['GuestOneTimeCode', 'email=&token=1', ['', '1']],
])('%s sends the data of the link, or shows which part is missing: %s', async (page, query, outcome) => {
  const { text } = await open(PAGES[page], `/?${query}`)
  if (typeof outcome === 'string') expect(text()).toContain(outcome)
  expect(sent.mock.calls).toEqual(typeof outcome === 'string' ? [] : [outcome])
})

test('replaces the error when the activation succeeds after the deadline', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  sent.mockReturnValue(new Promise(resolve => setTimeout(resolve, 11_000)))
  const { text } = await open(Activate, '/?email=ann@example.org&token=1')
  for (const outcome of ['Sorry!', 'Your account has been activated!']) {
    vi.advanceTimersByTime(10_000)
    await settle()
    expect(text()).toContain(outcome)
  }
  vi.useRealTimers()
})

test('ends a retry at once when no credentials are stored', async () => {
  const { press, button } = await open(GuestRetry)
  await press('Retry')
  expect(button('Retry').disabled).toBe(false)
})

test('confirms a resent email for 30 seconds, and shows an error if sending fails', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  useAuthStore().activationEmail = 'ann@example.org'
  const { press, find } = await open(MustActivate)
  await press('Resend')
  expect(find('[role=status]')).toBeTruthy()
  vi.advanceTimersByTime(30_000)
  await settle()
  expect(find('[role=status]')).toBeNull()
  sent.mockRejectedValue(new Error('Offline'))
  await press('Resend')
  expect(find('[role=alert]')?.textContent).toContain('An unexpected error has occurred.')
  expect(find('[role=status]')).toBeNull()
  vi.useRealTimers()
})

test('resends the email only to a valid address, trimmed and in lower case', async () => {
  const { press, button, find, text } = await open(ResendActivation)
  const write = async (address: string) => {
    const field = find<HTMLInputElement>('input')!
    field.value = address
    field.dispatchEvent(new Event('input'))
    await settle()
  }
  await write('ann')
  expect(button('Resend').disabled).toBe(true)
  find('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
  await write(' Ann@Example.org ')
  await press('Resend')
  expect(sent.mock.calls).toEqual([['ann@example.org']])
  expect(text()).toContain('If we have an activation waiting for ann@example.org')
})
