import { readFileSync } from 'node:fs'
import type { Session } from '#app/platform/chromium/devtools.ts'
import { menuScript } from '#app/platform/chromium/menu/script.ts'
import { addPageScript } from '#app/platform/chromium/pageScript.ts'
import { shortcutsScript } from '#app/platform/chromium/shortcuts.ts'
import { type Browser, type CDPSession, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'

const ORIGIN = 'https://app.test.localhost'
const picture = readFileSync(new URL('../../public/icons/32.png', import.meta.url))
const document = `<!doctype html>
  <input id="field" value="first words"><input id="secret" type="password" value="secret">
  <div id="editor" contenteditable>rich text</div>
  <p id="text">plain text</p><p id="link"><a href="/people?of=us">people</a></p>
  <img id="picture" src="https://pictures.test/large/our%20house.png?size=2" width="40" height="40">
  <p id="own">a menu of the page's own</p><p id="stopped">its clicks go no further</p>
  <script>
    own.oncontextmenu = event => event.preventDefault()
    stopped.oncontextmenu = event => event.stopPropagation()
    heard = []
    for (const type of ['pointerdown', 'mousedown', 'click', 'keydown'])
      addEventListener(type, event => heard.push(event.key ?? type), true)
  </script>`

let browser: Browser
let page: Page
let session: CDPSession

beforeAll(async () => {
  const args = ['--no-sandbox', '--disable-quic', '--disable-background-networking', '--disable-component-update']
  browser = await chromium.launch({ executablePath: findChromium(), args })
  page = await browser.newPage({ viewport: { width: 700, height: 500 } })
  const headers = { 'content-security-policy': `default-src 'self' 'unsafe-inline'; img-src *` }
  await page.route(`${ORIGIN}/**`, route => route.fulfill({ contentType: 'text/html', headers, body: document }))
  await page.route('https://pictures.test/**', route => route.fulfill({ contentType: 'image/png', body: picture }))

  session = await page.context().newCDPSession(page)
  await session.send('Runtime.enable')
  await session.send('Page.enable')
  const { frameTree } = await session.send('Page.getFrameTree')
  const shellSession = session as unknown as Session
  for (const script of [menuScript(shellSession), shortcutsScript])
    await addPageScript(shellSession, { frameId: frameTree.frame.id, origin: ORIGIN }, script)
}, 30_000)

afterAll(async () => {
  await browser?.close()
})

beforeEach(async () => {
  await page.goto(ORIGIN)
})

/** Reads the open menu from the accessibility tree, since its shadow root is closed. */
async function menu() {
  const { nodes } = await session.send('Accessibility.getFullAXTree')
  return nodes
    .filter(node => node.role?.value === 'menuitem')
    .map(node => ({
      label: String(node.name?.value).replace(/ ?Ctrl.*/, ''),
      isOff: !!node.properties?.some(property => property.name === 'disabled' && property.value.value),
      backendNodeId: node.backendDOMNodeId!,
    }))
}
const labels = async () => (await menu()).filter(item => !item.isOff).map(item => item.label)

async function choose(label: string) {
  const { backendNodeId } = (await menu()).find(item => item.label === label)!
  const { model } = await session.send('DOM.getBoxModel', { backendNodeId })
  await page.mouse.click(model.content[0]! + 5, model.content[1]! + 5)
}
const rightClick = (id: string) => page.click(`#${id}`, { button: 'right', position: { x: 8, y: 8 } })
const select = (id: string) => page.click(`#${id}`, { clickCount: 3 })

it('the context menu offers only commands that apply to the clicked element', async () => {
  const offers: Record<string, string[]> = {
    field: ['Paste', 'Select all'],
    editor: ['Undo', 'Redo', 'Paste', 'Select all'],
    text: [],
    link: ['Copy link address'],
    picture: ['Save image', 'Copy image'],
    own: [],
  }
  for (const [id, offered] of Object.entries(offers)) {
    await rightClick(id)
    expect(await labels(), id).toEqual(offered)
    await page.keyboard.press('Escape')
    expect(await menu(), id).toEqual([])
  }
  const ofSelection = {
    text: ['Copy'],
    stopped: ['Copy'],
    field: ['Cut', 'Copy', 'Paste', 'Select all'],
    secret: ['Paste', 'Select all'],
  }
  for (const [id, offered] of Object.entries(ofSelection)) {
    await select(id)
    await rightClick(id)
    expect(await labels(), id).toEqual(offered)
    await page.keyboard.press('Escape')
  }
})

it('the context menu edits the clicked field', async () => {
  const value = () => page.inputValue('#field')
  const act = async (label: string) => {
    await rightClick('field')
    await choose(label)
  }
  await select('field')
  await rightClick('field')
  await page.evaluate('heard = []')
  await choose('Cut')
  await expect.poll(value).toBe('')
  expect(await page.evaluate('heard')).toEqual(['x'])
  await act('Undo')
  await expect.poll(value).toBe('first words')
  await act('Redo')
  await expect.poll(value).toBe('')
  await act('Paste')
  await expect.poll(value).toBe('first words')
  await act('Select all')
  await expect.poll(() => page.evaluate('getSelection().toString()')).toBe('first words')
  await page.keyboard.type('new')
  expect(await value()).toBe('new')
})

it('the context menu works by keyboard, and the page does not receive its keys', async () => {
  await select('field')
  await rightClick('field')
  await page.evaluate('heard = []')
  for (const key of ['ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowDown', 'ArrowUp', 'x'])
    await page.keyboard.press(key)
  expect(await page.evaluate('heard')).toEqual([])
  expect(await page.evaluate('getSelection().toString()')).toBe('first words')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.inputValue('#field')).toBe('')
  expect(await page.evaluate('heard')).toEqual(['x'])
})

it('the context menu closes on an outside click, on scrolling and when the window loses focus', async () => {
  const ends = {
    click: () => page.mouse.click(600, 450),
    scrolling: () => page.mouse.wheel(0, 50),
    blur: () => page.evaluate(`dispatchEvent(new Event('blur'))`),
  }
  for (const [end, act] of Object.entries(ends)) {
    await rightClick('link')
    expect(await menu(), end).toHaveLength(1)
    await page.evaluate('heard = []')
    await act()
    await expect.poll(menu).toEqual([])
    expect(await page.evaluate('heard'), end).toEqual([])
  }
  await rightClick('link')
  await page.mouse.click(30, 20, { button: 'right' })
  expect(await labels()).toContain('Paste')
})

it('the context menu copies link addresses, and saves and copies images from other hosts', async () => {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await rightClick('link')
  await choose('Copy link address')
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(`${ORIGIN}/people?of=us`)

  await rightClick('picture')
  const [download] = await Promise.all([page.waitForEvent('download'), choose('Save image')])
  expect(download.suggestedFilename()).toBe('our house.png')
  expect(readFileSync(await download.path())).toEqual(picture)

  await rightClick('picture')
  await choose('Copy image')
  const copied = () => page.evaluate(async () => (await navigator.clipboard.read())[0]!.types)
  await expect.poll(copied).toEqual(['image/png'])
})

it('browser shortcuts such as Ctrl+N are disabled, but the page still receives the keys', async () => {
  const listen = () =>
    page.evaluate(`addEventListener('keydown', event => setTimeout(() => (last = event.defaultPrevented)))`)
  await listen()
  const isBlocked = async (keys: string) => {
    await page.keyboard.press(keys)
    return page.evaluate('new Promise(done => setTimeout(() => done(last), 5))')
  }
  for (const keys of ['Control+n', 'Control+Shift+N', 'Control+u', 'Control+p'])
    expect(await isBlocked(keys), keys).toBe(true)
  for (const keys of ['n', 'Control+c', 'Control+Shift+I', 'F5']) expect(await isBlocked(keys), keys).toBe(false)

  await session.send('Emulation.setNavigatorOverrides', { platform: 'MacIntel' })
  await page.goto(ORIGIN)
  await listen()
  expect([await isBlocked('Meta+n'), await isBlocked('Meta+h')]).toEqual([true, false])
})
