import { afterEach, expect, test } from 'vitest'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const NARROW = { width: 500, height: 800 }

/** Somebody who has begun to write. */
async function write(name: string, given: Parameters<typeof site.openAs>[2] = {}) {
  const { page } = await site.openAs(name, '/friends', given)
  await page.locator('.main-navigation-item', { hasText: 'More' }).click()
  await page.getByText('Create Profile').click()
  const field = page.locator('.create-account-wizard input').first()
  await field.fill('Half a na')
  const isBack = async () => {
    await page.locator('.client-disconnection__interim, .fullscreen-notice').waitFor({ state: 'detached' })
    await page.waitForFunction(() => !document.querySelector('[inert]'))
    expect(await field.inputValue()).toBe('Half a na')
    await page.keyboard.type('me')
    expect(await field.inputValue()).toBe('Half a name')
    await field.fill('Half a na')
  }
  return { page, field, isBack }
}
function cut() {
  site.server.faults.refuseConnections = true
  site.server.dropConnections()
}
const mend = () => void (site.server.faults.refuseConnections = false)
afterEach(mend)

test('after a short outage the page goes on by itself', async () => {
  const { page, field, isBack } = await write('Ada')
  cut()
  await page.locator('.client-disconnection__interim').waitFor()
  await page.keyboard.press('Backspace')
  await page.keyboard.type('a')
  mend()
  await isBack()
  // What was begun can be ended.
  await field.fill('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
})

test.each([
  ['a click', {}],
  ['the keyboard', { viewport: NARROW }],
])('after a long one it asks, and %s reconnects', async (way, given) => {
  const { page, isBack } = await write('Bob', given)
  const reconnect = async () => {
    await page.waitForFunction(() => document.activeElement?.textContent?.includes('Reconnect'))
    if (way === 'the keyboard') return page.keyboard.press('Enter')
    await page.getByText('Disconnected').click()
    await page.getByRole('button', { name: 'Reconnect' }).click()
  }
  cut()
  await reconnect()
  await page.getByRole('heading', { name: 'reconnecting' }).waitFor()
  await page.getByText('Disconnected').waitFor()
  mend()
  await reconnect()
  await isBack()
})

test('a message is written on where the notice came in between', async () => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path)
  const editor = page.locator('.message-composer [contenteditable=true]')
  await editor.click()
  await page.keyboard.type('Half a ')
  cut()
  await page.getByRole('button', { name: 'Reconnect' }).waitFor()
  mend()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
  await page.keyboard.type('sentence')
  expect(await editor.textContent()).toBe('Half a sentence')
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
