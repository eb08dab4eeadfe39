import { expect, test } from 'vitest'
import { useSite } from './browser.ts'

const site = useSite()

test('the More menu sets theme and status, creates and switches profiles, and signs out', async () => {
  const { page } = await site.openAs('Ada', '/me/settings')
  const more = page.locator('.main-navigation-item', { hasText: 'More' })
  const drawer = page.locator('.account-drawer-main')

  await more.click()
  await drawer.getByText('Appearance').click()
  await page.getByText('Dark Mode').click()
  await page.waitForSelector('body[data-dark-mode=true]')
  await page.reload()
  await page.waitForSelector('body[data-dark-mode=true] .app-wrapper')

  await more.click()
  await page.click('.appear-as__option--busy')
  await drawer.waitFor({ state: 'detached' })

  // A wrong choice can be corrected before its response arrives.
  site.server.faults.response = () => ({ delay: 1000 })
  for (const kind of ['offline', 'busy']) {
    await more.click()
    await page.click(`.appear-as__option--${kind}`)
    await drawer.waitFor({ state: 'detached' })
  }
  site.resetFaults()
  await page.reload()
  await more.click()
  await page.waitForSelector('.appear-as__option--busy.appear-as__option--active')
  await drawer.getByText('Create Profile').click()
  await page.keyboard.type('  ')
  expect(await page.locator('.create-account-wizard [type=submit]').count()).toBe(0)
  await page.keyboard.type('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })

  await more.click()
  await page.locator('.account-drawer-profile', { hasText: 'Second' }).click()
  await more.click()
  await page.locator('.account-drawer-profile--active', { hasText: 'Second' }).waitFor()
  await drawer.getByText('Sign Out').click()
  await page.waitForURL('**/signIn')
  expect(page.consoleErrors).toEqual([])
})
