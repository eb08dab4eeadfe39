import type { Page } from 'playwright-core'
import { afterEach, expect, test, vi } from 'vitest'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const NARROW = { width: 500, height: 800 }

/** Opens a page with a half-filled form. `isBack` expects that the form can be used again after an outage. */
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
/** Changes the network state that the browser reports, but not the connection itself. */
const tellOfNetwork = (page: Page, onLine: boolean) =>
  page.evaluate(value => {
    Object.defineProperty(navigator, 'onLine', { configurable: true, value })
    window.dispatchEvent(new Event(value ? 'online' : 'offline'))
  }, onLine)

test('the page reconnects automatically after a short outage, and keeps its form', async () => {
  const { page, field, isBack } = await write('Ada')
  cut()
  await page.locator('.client-disconnection__interim').waitFor()
  await page.keyboard.press('Backspace')
  await page.keyboard.type('a')
  mend()
  await isBack()
  // The form that was open before the outage can be completed.
  await field.fill('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
})

test.each([
  ['a click', {}],
  ['the keyboard', { viewport: NARROW }],
])('after a long outage the page shows a notice, and %s reconnects it', async (way, given) => {
  const { page, isBack } = await write('Bob', given)
  cut()
  await page.getByText('Disconnected').waitFor()
  await page.waitForFunction(() => document.activeElement?.textContent?.includes('Reconnect'))
  mend()
  if (way === 'the keyboard') await page.keyboard.press('Enter')
  else {
    await page.getByText('Disconnected').click()
    await page.getByRole('button', { name: 'Reconnect' }).click()
  }
  await isBack()
})

test('the composer gets its focus and caret back after a disconnection notice', async () => {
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

test('the page works without a network if the server is on the same machine', async () => {
  const { page, field, isBack } = await write('Fay')
  const showNotice = vi.fn()
  const notice = page.locator('.client-disconnection__interim, .fullscreen-notice')
  notice.waitFor({ timeout: 60_000 }).then(showNotice, () => {})
  await tellOfNetwork(page, false)
  await page.waitForTimeout(2500)
  expect(showNotice).not.toHaveBeenCalled()

  cut()
  await page.getByText('Disconnected').waitFor()
  mend()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await isBack()
  await field.fill('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
})

test('the page keeps trying to reconnect while it shows the disconnection notice', async () => {
  const { page, isBack } = await write('Gus')
  cut()
  await page.getByText('Disconnected').waitFor()
  mend()
  await isBack()
})

test('the page behind the disconnection notice ignores the keyboard', async () => {
  const { page, isBack } = await write('Ely')
  cut()
  await page.getByText('Disconnected').waitFor()
  for (const key of ['Escape', 'x', '+']) await page.keyboard.press(key)
  mend()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await isBack()

  await page.keyboard.press('Escape')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
  cut()
  await page.getByText('Disconnected').waitFor()
  await page.keyboard.press('+')
  expect(await page.locator('.qam-menu').count()).toBe(0)
  mend()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
  await page.keyboard.press('+')
  await page.locator('.qam-menu').waitFor()
})

test.each([
  ['automatically', false],
  ['by a click on "Reconnect"', true],
])('a page that was opened without a server loads later %s', async (_, click) => {
  const { owner, member, path, write } = await openGroupChat(site)
  await write(member, 'Hello')
  const { page } = await site.openAs(owner, '/icon.svg')
  site.server.faults.refuseConnections = true
  await page.goto(path)
  await page.getByText('Something went wrong...').waitFor()
  mend()
  if (click) await page.getByRole('button', { name: 'Reconnect' }).click()
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
  await page.locator('.message', { hasText: 'Hello' }).waitFor()
})
