import { expect, test } from 'vitest'
import { useSite } from './browser.ts'

const site = useSite()

/** Somebody who has begun to write. */
async function write(name: string) {
  const { page } = await site.openAs(name, '/friends')
  await page.locator('.main-navigation-item', { hasText: 'More' }).click()
  await page.getByText('Create Profile').click()
  const field = page.locator('.create-account-wizard input').first()
  await field.fill('Half a na')
  const isBack = async () => {
    await page.locator('.client-disconnection__interim, .fullscreen-notice').waitFor({ state: 'detached' })
    await page.waitForFunction(() => !document.querySelector('[inert]'))
    expect(await field.inputValue()).toBe('Half a na')
  }
  return { page, field, isBack }
}
function cut() {
  site.server.faults.refuseConnections = true
  site.server.dropConnections()
}
const mend = () => (site.server.faults.refuseConnections = false)

test('after a short outage the page goes on by itself', async () => {
  const { page, field, isBack } = await write('Ada')
  cut()
  await page.locator('.client-disconnection__interim').waitFor()
  mend()
  await isBack()
  // What was begun can be ended.
  await field.fill('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
})

test('after a long one it asks, and reconnects by the keyboard too', async () => {
  const { page, isBack } = await write('Bob')
  cut()
  await page.getByText('Disconnected').waitFor()
  await page.waitForFunction(() => document.activeElement?.textContent?.includes('Reconnect'))
  await page.keyboard.press('Enter')
  await page.getByRole('heading', { name: 'reconnecting' }).waitFor()
  await page.getByText('Disconnected').waitFor()
  mend()
  await page.keyboard.press('Enter')
  await isBack()
})

test('without a network it says so, until there is one', async () => {
  const { page, isBack } = await write('Cleo')
  await page.context().setOffline(true)
  await page.getByText("You're Offline").waitFor()
  await page.context().setOffline(false)
  await isBack()
})

test('what the notice covers hears no key', async () => {
  const { page, isBack } = await write('Ely')
  await page.context().setOffline(true)
  await page.getByText("You're Offline").waitFor()
  for (const key of ['Escape', 'x', '+']) await page.keyboard.press(key)
  await page.context().setOffline(false)
  await isBack()

  await page.keyboard.press('Escape')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
  await page.context().setOffline(true)
  await page.getByText("You're Offline").waitFor()
  await page.keyboard.press('+')
  expect(await page.locator('.qam-menu').count()).toBe(0)
  await page.context().setOffline(false)
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
  await page.keyboard.press('+')
  await page.locator('.qam-menu').waitFor()
})

test('a start without the server can be made up for', async () => {
  const { page } = await site.openAs('Dana', '/icon.svg')
  site.server.faults.refuseConnections = true
  await page.goto('/friends')
  await page.getByText('Something went wrong...').waitFor()
  mend()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await page.locator('.app-wrapper').waitFor()
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
})
