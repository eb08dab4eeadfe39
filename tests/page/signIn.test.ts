import { expect, test } from 'vitest'
import { mailedLinkParams } from '#server/testing.ts'
import { refuse } from '#server/refusal.ts'
import { fillIn, pathOf, signIn, useSite } from './browser.ts'

const site = useSite()

test('the first start opens the sign-in page, which requires an address and a password', async () => {
  const page = await site.open()
  await page.getByRole('button', { name: 'Sign In', exact: true }).click()
  await page.getByText('An email address is required.').waitFor()
  await page.getByText('A password is required.').waitFor()
  expect([pathOf(page), await page.title()]).toEqual(['/signIn', 'Mirevo'])
  expect(page.consoleErrors).toEqual([])
})

test('an invitation link fills in the email address, or opens the friends page if signed in', async () => {
  const page = await site.open('/signUp?email=ines%40example.org&token=abc')
  await page.waitForLoadState('networkidle')
  expect(await page.getByLabel(/^Email Address/).inputValue()).toBe('ines@example.org')

  const { page: member } = await site.openAs('Olaf', '/signUp?email=olaf%40example.org&token=abc')
  await member.waitForURL('**/friends')
  await member.getByText('No Friends Yet').waitFor()
})

test('the sign-in page redirects signed-in users to the Find page', async () => {
  const { page } = await site.openAs('Pia', '/signIn')
  await page.waitForURL('**/find')
  await page.locator('.app-wrapper').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('a user can sign up, activate the account by mail, sign out and sign in again', async () => {
  const [address, password] = ['ines@example.org', 'Correct-horse-1']
  const page = await site.open('/signUp')
  await fillIn(page, { Name: 'Ines', 'Email Address': address, Password: password })
  await page.getByRole('button', { name: 'Sign Up', exact: true }).click()
  await page.waitForURL('**/mustActivate')

  await page.goto(`/activate?${await mailedLinkParams(site.server, address)}`)
  await page.getByText('Your account has been activated!').waitFor()
  await page.getByRole('button', { name: 'Sign In' }).click()
  const arrive = async () => {
    await page.waitForURL('**/find')
    await page.locator('.app-wrapper').waitFor()
  }
  await arrive()
  await page.getByRole('button', { name: 'More' }).click()
  await page.getByText('Sign Out').click()
  await page.waitForURL('**/signIn')
  for (const label of [/^Email Address/, /^Password/]) expect(await page.getByLabel(label).inputValue()).toBe('')
  expect(await page.locator(':user-invalid').count()).toBe(0)
  await page.goto('/friends')
  await page.waitForURL('**/signIn')
  await signIn(page, address, password)
  await arrive()
  expect(page.consoleErrors).toEqual([])
})

test('retrying a start with an expired session opens the sign-in page with a message', async () => {
  const rita = await site.server.newPerson('Rita')
  const refusals = [refuse.notFound(''), refuse.unauthenticated('')]
  site.server.faults.response = call => (call === 'AggregateBoot' ? { refuse: refusals.shift() } : undefined)
  const { page } = await site.openAs(rita, '/friends')
  await page.getByRole('button', { name: 'Retry' }).click()
  await page.waitForURL('**/signIn')
  await page.getByText('We could not automatically sign you in.').waitFor()
})
