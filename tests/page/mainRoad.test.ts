import { expect, test } from 'vitest'
import { mailedTo } from '#server/testing.ts'
import { useSite } from './browser.ts'

const site = useSite()

/** A newcomer in a browser of their own: signs up, follows the mailed link, signs in and stands on the Find page. */
async function join(name: string) {
  const [address, password] = [`${name.toLowerCase()}@example.org`, 'Correct-horse-1']
  const page = await site.open('/signUp')
  await page.getByLabel(/^Name/).fill(name)
  await page.getByLabel(/^Email Address/).fill(address)
  await page.getByLabel(/^Password/).fill(password)
  await page.keyboard.press('Enter')
  await page.waitForURL('**/mustActivate')
  await page.goto(`/activate?${await mailedTo(site.server, address)}`)
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.getByLabel(/^Email Address/).fill(address)
  await page.getByLabel(/^Password/).fill(password)
  await page.keyboard.press('Enter')
  await page.waitForURL('**/find')
  return page
}

test('two newcomers find each other', async () => {
  const [ada, ben] = await Promise.all([join('Ada'), join('Ben')])

  await ada.getByRole('complementary').getByRole('button', { name: 'Ada' }).click()
  await ada.getByRole('link', { name: 'Friends' }).click()
  await ada.getByText('No Friends Yet').waitFor()
  await ada.getByRole('button', { name: 'Send Friend Request' }).click()
  await ada.getByPlaceholder('Search').fill('be')
  await ada.getByRole('button', { name: 'Ben' }).click()
  await ada.getByRole('button', { name: 'Send', exact: true }).click()
  await ada.waitForURL('**/friends/outbound')
  await ada.getByRole('button', { name: 'Ben' }).first().waitFor()

  await ben.getByRole('complementary').getByRole('button', { name: 'Ben' }).click()
  await ben.getByRole('link', { name: 'Friends' }).click()
  await ben.getByRole('link', { name: 'Invites Received' }).click()
  await ben.getByRole('button', { name: 'Accept' }).click()
  await ben.getByText('No Requests').waitFor()
  for (const [page, friend] of [
    [ada, 'Ben'],
    [ben, 'Ada'],
  ] as const) {
    await page.getByRole('link', { name: /^Friends/ }).last().click()
    await page.getByText('Friends Since').waitFor()
    await page.getByRole('button', { name: friend }).first().waitFor()
  }
  expect([ada.problems, ben.problems]).toEqual([[], []])
}, 120_000)
