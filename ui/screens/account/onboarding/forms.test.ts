import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { hasUnsavedText } from '#ui/kit/forms/unsavedTexts.ts'
import { mount } from '#ui/testing.ts'
import { checkPasswordComplexity, PasswordComplexity } from './passwordComplexity.ts'
import SignInForm from './SignInForm.vue'
import SignUpForm from './SignUpForm.vue'

const pinia = createPinia()
const sent = vi.fn()
beforeEach(() => {
  setActivePinia(pinia)
  sent.mockReset()
  const auth = useAuthStore()
  auth.$reset()
  for (const method of ['signIn', 'signUp'] as const)
    auth[method] = async (...values: unknown[]) => sent(method, ...values)
  useAccountStore().requestOneTimeCode = async email => sent('requestOneTimeCode', email)
})

async function open(form: object, path = '/') {
  const page = await mount(form, {}, { pinia, path })
  const settle = async () => {
    for (let i = 0; i < 10; i++) await nextTick()
  }
  return {
    ...page,
    write(type: string, text: string) {
      const box = page.find<HTMLInputElement>(`input[type="${type}"]`)!
      box.value = text
      box.dispatchEvent(new Event('input'))
      box.dispatchEvent(new Event('change'))
    },
    async submit() {
      page.find('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
      await settle()
    },
    async choose(name: string) {
      ;[...page.root.querySelectorAll('button')].find(button => button.textContent?.trim() === name)!.click()
      await settle()
    },
    errors: () => [...page.root.querySelectorAll('.error-box')].map(({ textContent }) => textContent!.trim()),
  }
}

test('shows all missing fields of an empty sign-in form, and sends no request', async () => {
  const { submit, errors, write } = await open(SignInForm)
  await submit()
  expect(errors()).toEqual(['An email address is required.', 'A password is required.'])
  write('email', 'ann@example.com')
  write('password', 'x')
  await nextTick()
  expect(errors()).toEqual([])
  expect(sent).not.toHaveBeenCalled()
})

test('requests a one-time code without a password, and keeps the typed password', async () => {
  const { submit, choose, write } = await open(SignInForm)
  write('password', 'secret')
  write('email', ' ann@example.com ')
  await choose('One Time Code')
  await submit()
  expect(sent.mock.calls).toEqual([['requestOneTimeCode', 'ann@example.com']])
  // The message has the focus, so that screen readers read it.
  const focusedText = document.activeElement !== document.body && document.activeElement!.textContent
  expect(focusedText).toContain('You should receive an email from us shortly at ann@example.com.')
  await choose('Go Back')
  await choose('Password')
  await submit()
  expect(sent).toHaveBeenLastCalledWith('signIn', 'ann@example.com', 'secret')
})

test.each([
  ['has no unsaved text after a refused sign-in', SignInForm, false],
  ['has unsaved text in a completed sign-up form', SignUpForm, true],
])('%s', async (_, form, isLost) => {
  sent.mockRejectedValue(new Error('Refused'))
  const { submit, write } = await open(form)
  write('email', 'ann@example.com')
  write('password', 'passw0rd!')
  await submit()
  expect(hasUnsavedText()).toBe(isLost)
})

test('validates the current values of the sign-up form', async () => {
  const { submit, write, errors } = await open(SignUpForm)
  write('text', 'Ann')
  write('email', 'ann@example.com')
  write('password', 'passw0rd!')
  write('text', 'A')
  write('email', 'ann@')
  write('password', 'password')
  await submit()
  expect(errors()).toEqual([
    'Your name must be at least 2 characters long.',
    'Your email does not appear to be a valid email address.',
    'Your password must contain a number.',
  ])
  expect(sent).not.toHaveBeenCalled()
})

test.each([
  ['', true, '', undefined],
  ['?email=ann%2540example.com&token=abc&friend=12', false, 'abc', 12],
  ['?token=&friend=', true, '', undefined],
  ['?friend=ann', true, '', undefined],
])('signs up with the data from the link /signUp%s', async (query, isWaitlisted, token, friend) => {
  const { submit, write, root } = await open(SignUpForm, `/signUp${query}`)
  expect(root.textContent!.includes('Sign up now to join the waitlist!')).toBe(isWaitlisted)
  if (!query.includes('email')) write('email', 'ann@example.com')
  write('text', 'Ann')
  write('password', 'passw0rd!')
  await submit()
  const [method, email, name, password, sentToken, referrer] = sent.mock.calls[0]!
  expect([method, email, name, password, sentToken, referrer?.value]).toEqual([
    'signUp',
    'ann@example.com',
    'Ann',
    'passw0rd!',
    token,
    friend,
  ])
})

test.each([
  ['', 'Empty'],
  ['ab1!', 'Length'],
  ['abcdefg!', 'Numerical'],
  ['abcdefg1', 'SpecialCharacter'],
  ['abc def_1"', 'SpecialCharacter'],
  ['1234567@', 'Ok'],
] as const)('rates the password %j as %s', (password, result) => {
  expect(checkPasswordComplexity(password)).toBe(PasswordComplexity[result])
})
