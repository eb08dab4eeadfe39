import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { useSite } from './browser.ts'
import { useFaultyProxy } from './faultyProxy.ts'
import { composerOf, createGroup, focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()
const proxy = useFaultyProxy(site)
const WIDE = { width: 1400, height: 900 }
const NARROW = { width: 420, height: 900 }
const written = async (page: Page) => (await composerOf(page).innerText()).trim()

/** Sends real key events, even for letters that `page.keyboard` has no key for. */
async function typeKeys(page: Page, keys: Iterable<string>) {
  const devtools = await page.context().newCDPSession(page)
  for (const key of keys)
    for (const type of ['keyDown', 'keyUp'] as const)
      await devtools.send('Input.dispatchKeyEvent', { type, key, text: type === 'keyDown' ? key : undefined })
}

test.each([
  ['wide', WIDE],
  ['narrow', NARROW],
])('in a %s window, typing any character but a space or a shortcut starts a message', async (_, size) => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path, { viewport: size })
  for (const text of ['Ä b', '(+1)', 'λόγος']) {
    await focusComposer(page)
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.press('Delete')
    await page.locator('.chat-window').click({ position: { x: 200, y: 200 } })
    await typeKeys(page, ` ${text}`)
    await expect.poll(() => written(page)).toBe(text)
  }
  await page.locator('.chat-window').click({ position: { x: 200, y: 200 } })
  await typeKeys(page, '+')
  await page.locator('.qam__close-trigger').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('typing starts a message after a right click whose mouseup event went to a menu', async () => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path)
  await focusComposer(page)
  await page.locator('.chat-window').hover({ position: { x: 200, y: 200 } })
  await page.mouse.down({ button: 'right' })
  await typeKeys(page, 'Hi')
  await expect.poll(() => written(page)).toBe('Hi')
})

test('text typed while switching to another chat is appended to the draft of that chat', async () => {
  const { owner, path } = await openGroupChat(site)
  const kitchen = await createGroup(owner, 'Kitchen')
  const { page } = await site.openAs(owner, `/groups/${kitchen.value}/chat`)
  await focusComposer(page)
  await page.keyboard.type('Tea')
  await page.locator('.dock').getByRole('link', { name: 'Groups' }).click()
  await page.getByRole('main').getByText('Garden').click()
  await page.waitForURL(`**${path}`)
  await focusComposer(page)
  await page.keyboard.type('Soil')

  const devtools = await page.context().newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 6 })
  await page.locator('.docked-item[aria-label^=Kitchen]').hover()
  await page.mouse.down()
  await page.keyboard.press(',')
  await page.mouse.up()
  await page.keyboard.type(' milxk')
  await expect.poll(() => written(page)).toBe('Tea, milxk')

  // Right after going back, the focus is still in the composer of the previous chat.
  await page.evaluate(() => {
    const isGone = new Promise(resolve => window.addEventListener('popstate', resolve, { once: true }))
    history.back()
    return isGone
  })
  await page.keyboard.type(', 1+1 seeds')
  await expect.poll(() => written(page)).toBe('Soil, 1+1 seeds')
  expect(page.consoleErrors).toEqual([])
})

/** Opens a chat over a slow connection, and returns before its messages have loaded. */
async function openSlowChat() {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, '/friends', { baseURL: proxy.address })
  const group = page.locator('.docked-item[aria-label^=Garden]')
  await group.waitFor()
  proxy.faults.delay = { toServer: 300, toPage: 300 }
  await group.click()
  await page.waitForURL(`**${path}`)
  return page
}

test('text typed while a chat is loading can be sent with Enter after it has loaded', async () => {
  const page = await openSlowChat()
  await page.keyboard.type('Hello')
  await expect.poll(() => written(page)).toBe('Hello')
  await composerOf(page).and(page.locator(':focus')).waitFor()
  await page.keyboard.press('Enter')
  await page.locator('.message', { hasText: 'Hello' }).waitFor()
})

test('an IME composition during the loading of a chat is inserted once, after the typed text', async () => {
  const page = await openSlowChat()
  const devtools = await page.context().newCDPSession(page)
  await page.keyboard.type('No. 1')
  await devtools.send('Input.imeSetComposition', { text: 'ばん', selectionStart: 2, selectionEnd: 2 })
  await composerOf(page).waitFor({ state: 'attached' })
  await devtools.send('Input.insertText', { text: '番' })
  await expect.poll(() => written(page)).toBe('No. 1番')
})

test('an IME composition in a spoiler keeps the text around it, and stays in the spoiler', async () => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path)
  const devtools = await page.context().newCDPSession(page)
  const compose = (text: string) =>
    devtools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await focusComposer(page)
  await page.keyboard.type('ab')
  await page.keyboard.press('ControlOrMeta+a')
  await page.getByRole('toolbar', { name: 'Formatting' }).getByRole('button', { name: 'Spoiler' }).click()
  await page.keyboard.press('End')
  await page.keyboard.press('ArrowLeft')
  for (const text of ['ば', 'ばん']) await compose(text)
  const spoiler = composerOf(page).locator('.spoiler')
  const composed = await spoiler.elementHandle()
  await devtools.send('Input.insertText', { text: '番' })
  // After a composition, the editor replaces the element.
  await composed!.waitForElementState('hidden')
  await expect.poll(() => spoiler.getAttribute('data-state')).toBe('visible')
  await page.keyboard.type('x')
  await expect.poll(() => spoiler.allInnerTexts()).toEqual(['a番xb'])
  expect(page.consoleErrors).toEqual([])
})

test('text typed in a chat that was left before it loaded stays in that chat', async () => {
  const { owner, path } = await openGroupChat(site)
  const kitchen = await createGroup(owner, 'Kitchen')
  const { page } = await site.openAs(owner, `/groups/${kitchen.value}/chat`, { baseURL: proxy.address })
  const open = (name: string) => page.locator(`.docked-item[aria-label^=${name}]`).click()
  await focusComposer(page)
  proxy.faults.delay = { toServer: 1500, toPage: 1500 }
  await open('Garden')
  await page.waitForURL(`**${path}`)
  await page.keyboard.type('Rain', { delay: 50 })
  await open('Kitchen')
  await focusComposer(page)
  await page.keyboard.type('Tea')
  await expect.poll(() => written(page)).toBe('Tea')
  proxy.resetFaults()
  await open('Garden')
  await expect.poll(() => written(page)).toBe('Rain')
})
