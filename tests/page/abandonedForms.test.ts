import { expect, test } from 'vitest'
import { pathOf, useSite } from './browser.ts'
import { useFaultyProxy } from './faultyProxy.ts'
import { createGroup } from './groupChat.ts'

const site = useSite()
const proxy = useFaultyProxy(site)
const slowDown = () => void (proxy.faults.delay = { toServer: 600, toPage: 600 })

test('a late response to a form that was left does not navigate, but a refusal shows an alert', async () => {
  await Promise.all(['Ben', 'Cleo'].map(name => site.server.newPerson(name)))
  const { page } = await site.openAs('Ada', '/friends/request', { baseURL: proxy.address })
  const sendRequest = async (name: string) => {
    await page.locator('.entity-search-result', { hasText: name }).getByRole('button').click()
    await page.getByRole('button', { name: 'Send', exact: true }).click()
    await page.click('#navigation_Find a')
    await page.waitForURL('**/find')
  }
  await page.locator('.entity-search-result', { hasText: 'Ben' }).waitFor()
  // On a slow connection, the code of the next page loads even later than the response.
  await page.route('**/*.js', async route => {
    await page.waitForTimeout(1500)
    await route.continue()
  })
  slowDown()
  await sendRequest('Ben')
  await expect.poll(() => [...site.server.data.accounts.values()].filter(({ friends }) => friends?.size).length).toBe(2)
  await page.waitForTimeout(900)
  expect(pathOf(page)).toBe('/find')
  await page.unroute('**/*.js')

  site.refuse('AccountChangeFriend', 'Not now.')
  await page.goBack()
  await sendRequest('Cleo')
  await page.locator('.alert-component', { hasText: 'Not now.' }).waitFor()
  expect(pathOf(page)).toBe('/find')

  proxy.resetFaults()
  await page.goto('/me/settings')
  const hide = page.getByRole('group', { name: 'Profile Visibility' }).getByRole('button', { name: /Private/ })
  await hide.waitFor()
  slowDown()
  site.refuse('AccountChangeAccount', 'You stay visible.')
  await hide.click()
  await page.click('#navigation_Find a')
  await page.locator('.alert-component', { hasText: 'You stay visible.' }).waitFor()
})

test('the role chosen for an invitation to one group is not preselected for another', async () => {
  const eva = await site.server.newPerson('Eva')
  for (const name of ['Chess', 'Cooks']) await createGroup(eva, name)
  const { page } = await site.openAs(eva, '/groups')
  const invite = async (group: string) => {
    await page.locator('.profile-preview', { hasText: group }).getByRole('link').click()
    await page.getByRole('navigation', { name: 'Sections' }).getByRole('link', { name: 'Members' }).click()
    await page.getByRole('button', { name: 'Create Invitation' }).click()
    await page.getByRole('combobox', { name: 'Invite as' }).waitFor()
  }
  await invite('Chess')
  await page.getByRole('link', { name: 'Groups', exact: true }).click()
  await invite('Cooks')
  await page.getByRole('combobox', { name: 'Invite as' }).click()
  await page.getByRole('option', { name: 'Owner' }).click()
  await page.locator('.docked-item[aria-label^=Chess]').click()
  await expect.poll(() => page.getByRole('combobox', { name: 'Invite as' }).textContent()).toContain('Select a role')
})
