/** Tests the platform that opens the shell's windows, through the browser's debugging port and the window list. */
import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { notifyRunningInstance } from '#app/platform/chromium/singleInstance.ts'
import {
  NoWindows,
  openPlatform,
  type Platform,
  type PlatformOptions,
  type WindowOptions,
} from '#app/platform/index.ts'
import { type Browser, chromium } from 'playwright-core'
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { connectTitles, openForeignWindow, restoreWindows, startDisplay } from './display.ts'
import { clickAt } from './mouse.ts'

const ORIGIN = 'https://app.test.localhost'
const SOON = { timeout: 10_000, interval: 20 }
const folder = mkdtempSync(join(tmpdir(), 'platform-'))
const options: PlatformOptions = {
  pages: { origin: ORIGIN, folders: [join(folder, 'pages')], policy: "object-src 'none'" },
  program: join(folder, 'browser'),
  profile: join(folder, 'profile'),
  icon: join(import.meta.dirname, '../../public/icons/32.png'),
  localHosts: ['127.0.0.1'],
}
const document = `<!doctype html><title>A page</title>
  <a id="blank" href="https://elsewhere.test/blank" target="_blank">blank</a>
  <a id="plain" href="https://elsewhere.test/plain">plain</a>
  <a id="mail" href="mailto:someone@elsewhere.test" target="_blank">mail</a>
  <a id="inside" href="/inside" target="_blank">inside</a>
  <iframe srcdoc="<a href='https://elsewhere.test/framed' target='_blank'>framed</a>"></iframe>`

let display: Awaited<ReturnType<typeof startDisplay>>
let platform: Platform
let browser: Browser

beforeAll(async () => {
  mkdirSync(join(folder, 'pages'))
  writeFileSync(join(folder, 'pages/index.html'), document)
  writeFileSync(join(folder, 'pages/data.json'), '{}')
  writeFileSync(join(folder, 'secret.txt'), 'secret')
  writeFileSync(options.program!, `#!/bin/sh\nexec '${findChromium()}' --remote-debugging-port=0 "$@"\n`)
  chmodSync(options.program!, 0o755)
  display = await startDisplay()
  vi.stubEnv('DISPLAY', display.name)
  platform = (await openPlatform(options))!
  const [port] = readFileSync(join(options.profile, 'DevToolsActivePort'), 'utf8').split('\n')
  browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
}, 30_000)

afterAll(async () => {
  await platform?.quit()
  display?.stop()
  rmSync(folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 })
})

const pages = () => browser.contexts()[0]!.pages()

/** Opens a window that closes at the end of the test, even if the test fails. */
async function open(given: Partial<WindowOptions> = {}) {
  const before = pages()
  const window = await platform.open({ url: `${ORIGIN}/a/path`, width: 700, height: 500, ...given })
  onTestFinished(() => window.destroy())
  const page = await vi.waitFor(() => pages().find(page => !before.includes(page)) ?? Promise.reject(), SOON)
  await page.waitForURL(window.address)
  return { window, page }
}

it("the app's origin serves only files from its own folders", async () => {
  const { window, page } = await open()
  expect(await page.title()).toBe('A page')
  expect(window.address).toBe(`${ORIGIN}/a/path`)
  const server = createServer((_, response) => response.setHeader('Access-Control-Allow-Origin', '*').end('local'))
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const cases = {
    '/data.json': '200 {}',
    '/missing.js': '404 ',
    '/..%2fsecret.txt': '404 ',
    '/%': '404 ',
    [`http://127.0.0.1:${(server.address() as AddressInfo).port}/`]: '200 local',
  }
  for (const [path, answer] of Object.entries(cases)) {
    const read = (path: string) => fetch(path).then(async answer => `${answer.status} ${await answer.text()}`)
    expect(await page.evaluate(read, path), path).toBe(answer)
  }
  server.close()
  await page.evaluate('history.pushState(null, "", "/another")')
  await vi.waitFor(() => expect(window.address).toBe(`${ORIGIN}/another`), SOON)
})

it('a page can call its bridge functions, but its frames cannot', async () => {
  const refuse = () => {
    throw new Error('Not now')
  }
  const { page } = await open({ bridges: { helper: { echo: (...values) => values, refuse } } })
  expect(await page.evaluate('helper.echo(1, { two: [null] })')).toEqual([1, { two: [null] }])
  expect(await page.evaluate('helper.refuse().catch(error => error.message)')).toBe('Not now')
  expect(await page.evaluate('Object.isFrozen(helper)')).toBe(true)
  const foreign = `Object.getOwnPropertyNames(globalThis).filter(name => /^helper$|^__shell/.test(name))`
  expect(await page.frames()[1]!.evaluate(foreign)).toEqual([])
})

it('a window returns to its page when a foreign frame navigates it, and the foreign page gets no bridge', async () => {
  const { window, page } = await open({ bridges: { helper: { secret: () => 'secret' } } })
  const told: string[] = []
  const taken = `<script>
    const names = Object.getOwnPropertyNames(globalThis).filter(name => /^helper$|^__shell/.test(name))
    navigator.sendBeacon(origin + '/told', names.join() || 'nothing')
  </script>`
  const frame = `<body onclick="top.location = window.URL.createObjectURL(new Blob([taken.innerHTML], { type: 'text/html' }))">
    <template id="taken">${taken}</template>`
  const server = createServer(async (request, response) => {
    response.setHeader('Content-Type', 'text/html').end(frame)
    if (request.url === '/told') for await (const text of request) told.push(String(text))
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  await page.evaluate(`document.body.insertAdjacentHTML('beforeend', '<iframe id="foreign" src="${address}">')`)
  await page.frameLocator('#foreign').locator('body').click()
  await vi.waitFor(() => expect(told).toEqual(['nothing']), SOON)
  await vi.waitFor(async () => expect(await page.evaluate('globalThis.helper?.secret()')).toBe('secret'), SOON)
  expect([page.url(), window.address]).toEqual([`${ORIGIN}/a/path`, `${ORIGIN}/a/path`])
  server.close()
})

it('a link to another site emits a link event and does not navigate the window', async () => {
  const { window, page } = await open()
  const links: string[] = []
  window.on('link', address => links.push(address))
  const framed = page.frameLocator('iframe').locator('a')
  const ways: [string, () => Promise<unknown>][] = [
    ['https://elsewhere.test/blank', () => page.click('#blank')],
    ['https://elsewhere.test/plain', () => page.click('#plain', { noWaitAfter: true })],
    ['https://elsewhere.test/plain', () => page.click('#plain', { button: 'middle' })],
    ['https://elsewhere.test/plain', () => page.click('#plain', { modifiers: ['Control'] })],
    ['mailto:someone@elsewhere.test', () => page.click('#mail')],
    ['https://elsewhere.test/open', () => page.evaluate('void open("https://elsewhere.test/open")')],
    ['https://elsewhere.test/moved', () => page.evaluate('void (location = "https://elsewhere.test/moved")')],
    ['https://elsewhere.test/framed', () => framed.click()],
    ['https://elsewhere.test/framed', () => framed.click({ button: 'middle' })],
  ]
  for (const [address, go] of ways) {
    await go()
    await vi.waitFor(() => expect(links.splice(0)).toEqual([address]), SOON)
  }
  expect(page.url()).toBe(`${ORIGIN}/a/path`)
  await page.click('#inside')
  await page.waitForURL(`${ORIGIN}/inside`)
  expect(links).toEqual([])
  await vi.waitFor(() => expect(pages()).toEqual([page]), SOON)
})

it('a link in a frame emits its link event without waiting for its server', async () => {
  const { window, page } = await open()
  const links: string[] = []
  window.on('link', address => links.push(address))
  const server = createServer(() => {})
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  const link = page.frameLocator('iframe').locator('a')
  await link.evaluate((link, href) => link.setAttribute('href', href), address)
  for (const button of ['left', 'middle'] as const) {
    await link.click({ button })
    await vi.waitFor(() => expect(links.splice(0)).toEqual([address]), SOON)
  }
  server.closeAllConnections()
  server.close()
})

it('a notice shows the path of a saved file, and openOutside rejects when opening an address fails', async () => {
  const { window, page } = await open()
  await page.evaluate(`Object.assign(document.createElement('a'), { href: '/data.json', download: '' }).click()`)
  await page
    .getByRole('status')
    .filter({ hasText: /^Saved as \S+$/ })
    .waitFor()
  await window.showNotice('Something else')
  await page.getByRole('status').filter({ hasText: 'Something else' }).waitFor()
  expect(await page.getByRole('status').count()).toBe(1)
  await page.getByLabel('Close').click()
  expect(await page.getByRole('status').count()).toBe(0)

  const bin = join(folder, 'bin')
  mkdirSync(bin)
  for (const [code, opening] of [
    [0, 'resolves'],
    [3, 'rejects'],
  ] as const) {
    writeFileSync(join(bin, 'xdg-open'), `#!/bin/sh\nexit ${code}`, { mode: 0o755 })
    vi.stubEnv('PATH', `${bin}:${process.env.PATH}`)
    const opened = platform.openOutside('https://elsewhere.test/').then(
      () => 'resolves',
      () => 'rejects',
    )
    expect(await opened).toBe(opening)
  }
})

it('a hidden window appears when shown, and clicks pass through the splash screen above it', async () => {
  const titles = await connectTitles()
  const { window, page } = await open({ x: 100, y: 100, hidden: true })
  const splash = await open({ x: 150, y: 150, width: 300, height: 200, splash: true })
  await vi.waitFor(async () => expect(await titles()).toHaveLength(1), SOON)
  // A hidden window still renders frames. Otherwise, pages that wait for one would never be ready.
  await page.evaluate('new Promise(requestAnimationFrame)')

  await window.show({ focus: false })
  await vi.waitFor(async () => expect(await titles()).toHaveLength(2), SOON)
  await page.evaluate(`addEventListener('pointerdown', () => document.title = 'Clicked')`)
  await splash.page.evaluate(`addEventListener('pointerdown', () => document.title = 'Clicked')`)
  await clickAt(300, 300)
  await vi.waitFor(async () => expect(await page.title()).toBe('Clicked'), SOON)
  expect(await splash.page.title()).toBe('A page')
})

it('a window emits blur when another program takes the focus, and focus when it gets it back', async () => {
  const use = await platform.lastUserInput()
  const { window, page } = await open({ hidden: true })
  const told: string[] = []
  window.on('focus', () => told.push('focus'))
  window.on('blur', () => told.push('blur'))
  await window.show({ focus: true })
  // A focus that lasts only for a moment isn't reported.
  await vi.waitFor(() => expect(told).toEqual(['focus']), SOON)
  expect(await platform.lastUserInput()).toBe(use)
  const close = await openForeignWindow()
  await vi.waitFor(() => expect(told.at(-1)).toBe('blur'), SOON)
  expect(await platform.lastUserInput()).not.toBe(use)
  close()
  await vi.waitFor(() => expect(told.at(-1)).toBe('focus'), SOON)

  const devTools = await page.context().newCDPSession(page)
  const { windowId } = await devTools.send('Browser.getWindowForTarget')
  await devTools.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } })
  await vi.waitFor(() => expect(told.at(-1)).toBe('blur'), SOON)
  await restoreWindows()
  await vi.waitFor(() => expect(told.at(-1)).toBe('focus'), SOON)
})

it('a second start activates the running program and opens no window itself', async () => {
  const started = vi.fn()
  platform.onActivate(started)
  expect(await openPlatform(options)).toBeNull()
  await vi.waitFor(() => expect(started).toHaveBeenCalledOnce(), SOON)
  expect(pages()).toEqual([])
  // `notifyRunningInstance` alone activates the running program, too.
  expect(await notifyRunningInstance(options.profile)).toBe(true)
  await vi.waitFor(() => expect(started).toHaveBeenCalledTimes(2), SOON)
  expect(await notifyRunningInstance(join(folder, 'other'))).toBe(false)
})

it('a second start fails with the reason if the running program does not respond', async () => {
  // The running program watches this folder, so it doesn't notice what happens in a new one.
  const starts = join(options.profile, 'starts')
  renameSync(starts, `${starts}.watched`)
  mkdirSync(starts)
  onTestFinished(() => {
    vi.useRealTimers()
    rmSync(starts, { recursive: true })
    renameSync(`${starts}.watched`, starts)
  })
  const second = openPlatform(options)
  await vi.waitFor(() => expect(readdirSync(starts)).toHaveLength(1), SOON)
  vi.setSystemTime(Date.now() + 60_000)
  await expect(second).rejects.toThrow('already running, but does not respond')
})

it('a new browser window activates the program when no window is open, and is closed', async () => {
  const called = vi.fn()
  platform.onActivate(called)
  const devTools = await browser.newBrowserCDPSession()
  await devTools.send('Target.createTarget', { url: 'chrome://newtab/', newWindow: true })
  await vi.waitFor(() => expect(called).toHaveBeenCalledOnce(), SOON)
  await vi.waitFor(() => expect(pages()).toEqual([]), SOON)
})

it('opening the platform fails with the reason when there is no browser or no display', async () => {
  const profile = join(folder, 'other')
  await expect(openPlatform({ ...options, profile, program: '/nowhere/browser' })).rejects.toThrow(NoWindows)
  vi.stubEnv('DISPLAY', '')
  await expect(openPlatform({ ...options, profile })).rejects.toThrow('No display')
  vi.stubEnv('DISPLAY', display.name)
})
