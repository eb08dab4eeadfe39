import type { Page } from 'playwright-core'
import { afterEach, expect, test, vi } from 'vitest'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const NARROW = { width: 500, height: 800 }

/** Opens a page with a half-filled form. `expectFormWorks` expects that the form can be used again after an outage. */
async function openForm(name: string, given: Parameters<typeof site.openAs>[2] = {}) {
  const { page } = await site.openAs(name, '/friends', given)
  await page.locator('.main-navigation-item', { hasText: 'More' }).click()
  await page.getByText('Create Profile').click()
  const field = page.locator('.create-account-wizard input').first()
  await field.fill('Half a na')
  const expectFormWorks = async () => {
    await page.locator('.client-disconnection__interim, .fullscreen-notice').waitFor({ state: 'detached' })
    await page.waitForFunction(() => !document.querySelector('[inert]'))
    expect(await field.inputValue()).toBe('Half a na')
    await page.keyboard.type('me')
    expect(await field.inputValue()).toBe('Half a name')
    await field.fill('Half a na')
  }
  return { page, field, expectFormWorks }
}
function disconnect() {
  site.server.faults.refuseConnections = true
  site.server.dropConnections()
}
const acceptConnections = () => void (site.server.faults.refuseConnections = false)
afterEach(acceptConnections)
/** Changes the network state that the browser reports, but not the connection itself. */
const reportNetwork = (page: Page, onLine: boolean) =>
  page.evaluate(value => {
    Object.defineProperty(navigator, 'onLine', { configurable: true, value })
    window.dispatchEvent(new Event(value ? 'online' : 'offline'))
  }, onLine)

test('the page reconnects automatically after a short outage, and keeps its form', async () => {
  const { page, field, expectFormWorks } = await openForm('Ada')
  disconnect()
  await page.locator('.client-disconnection__interim').waitFor()
  await page.keyboard.press('Backspace')
  await page.keyboard.type('a')
  acceptConnections()
  await expectFormWorks()
  // The form that was open before the outage can be completed.
  await field.fill('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
})

test.each([
  ['a click', {}],
  ['the keyboard', { viewport: NARROW }],
])('after a long outage the page shows a notice, and %s reconnects it', async (way, given) => {
  const { page, expectFormWorks } = await openForm('Bob', given)
  disconnect()
  await page.getByText('Disconnected').waitFor()
  await page.waitForFunction(() => document.activeElement?.textContent?.includes('Reconnect'))
  acceptConnections()
  if (way === 'the keyboard') await page.keyboard.press('Enter')
  else {
    await page.getByText('Disconnected').click()
    await page.getByRole('button', { name: 'Reconnect' }).click()
  }
  await expectFormWorks()
})

test('the composer gets its focus and caret back after a disconnection notice', async () => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path)
  const editor = page.locator('.message-composer [contenteditable=true]')
  await editor.click()
  await page.keyboard.type('Half a ')
  disconnect()
  await page.getByRole('button', { name: 'Reconnect' }).waitFor()
  acceptConnections()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
  await page.keyboard.type('sentence')
  expect(await editor.textContent()).toBe('Half a sentence')
})

test('the page works without a network if the server is on the same machine', async () => {
  const { page, field, expectFormWorks } = await openForm('Fay')
  const showNotice = vi.fn()
  const notice = page.locator('.client-disconnection__interim, .fullscreen-notice')
  notice.waitFor({ timeout: 60_000 }).then(showNotice, () => {})
  await reportNetwork(page, false)
  await page.waitForTimeout(2500)
  expect(showNotice).not.toHaveBeenCalled()

  disconnect()
  await page.getByText('Disconnected').waitFor()
  acceptConnections()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await expectFormWorks()
  await field.fill('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
})

test('the page keeps trying to reconnect while it shows the disconnection notice', async () => {
  const { page, expectFormWorks } = await openForm('Gus')
  disconnect()
  await page.getByText('Disconnected').waitFor()
  acceptConnections()
  await expectFormWorks()
})

test('the page behind the disconnection notice ignores the keyboard', async () => {
  const { page, expectFormWorks } = await openForm('Ely')
  disconnect()
  await page.getByText('Disconnected').waitFor()
  for (const key of ['Escape', 'x', '+']) await page.keyboard.press(key)
  acceptConnections()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await expectFormWorks()

  await page.keyboard.press('Escape')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })
  disconnect()
  await page.getByText('Disconnected').waitFor()
  await page.keyboard.press('+')
  expect(await page.locator('.qam-menu').count()).toBe(0)
  acceptConnections()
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
  acceptConnections()
  if (click) await page.getByRole('button', { name: 'Reconnect' }).click()
  await page.locator('.fullscreen-notice').waitFor({ state: 'detached' })
  await page.locator('.message', { hasText: 'Hello' }).waitFor()
})
