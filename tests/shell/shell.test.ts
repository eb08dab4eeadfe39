/** Tests the whole program: its windows, the bridge between page and shell, and requests to local hosts. */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test, vi } from 'vitest'
import { connectTitles } from './display.ts'
import { startHost, startProgram, useProgramFolder } from './program.ts'

const SOON = { timeout: 15_000, interval: 50 }
const PAGE = 'Test page'
const SPLASH = 'Mirevo'

const folder = useProgramFolder()
let titles: () => Promise<string[]>
beforeAll(async () => {
  titles = await connectTitles()
})
const seeTitles = (...expected: string[]) => vi.waitFor(async () => expect(await titles()).toEqual(expected), SOON)

async function start(settings?: NodeJS.ProcessEnv) {
  const program = await startProgram(folder, settings)
  return { ...program, page: await program.findPage(PAGE) }
}

async function windowOf(page: Page) {
  const session = await page.context().newCDPSession(page)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  const read = async () => (await session.send('Browser.getWindowBounds', { windowId })).bounds
  const change = (bounds: Awaited<ReturnType<typeof read>>) =>
    session.send('Browser.setWindowBounds', { windowId, bounds })
  return { read, change }
}

test(
  'the page appears when it hides the splash screen, and can call the shell and the product’s hosts',
  { timeout: 60_000 },
  async () => {
    const host = await startHost()
    const name = `localhost:${host.port}`
    const program = await start({
      MIREVO_WEB_HOST: name,
      MIREVO_STATUS_ADDRESS: `https://${name}/statuses.json`,
      MIREVO_EMBED_HOSTS: name,
      NODE_EXTRA_CA_CERTS: host.certificate,
    })
    const { page } = program
    await seeTitles(SPLASH)
    expect(await page.evaluate('bridgeAtStart')).toEqual(['getStatus', 'getTikTokEmbed', 'hideSplashScreen', 'refresh'])
    await page.evaluate('shellBridge.hideSplashScreen()')
    await seeTitles(PAGE)

    expect(await page.evaluate('shellBridge.getStatus()')).toEqual({
      path: expect.stringMatching(/^\/statuses\.json\?cache-bust=\d+$/),
    })
    expect(await page.evaluate(`shellBridge.getTikTokEmbed('https://${name}/clip')`)).toBe('{"path":"/clip"}')
    const refused = page.evaluate(`shellBridge.getTikTokEmbed('https://127.0.0.1:${host.port}/clip')`)
    await expect(refused).rejects.toThrow('Documents from this address cannot be embedded')

    host.seen.length = 0
    const ask = (place: string) =>
      page.evaluate(`fetch('https://${place}:${host.port}/').then(answer => answer.json(), () => 'refused')`)
    const own = { path: '/' }
    expect(await Promise.all(['localhost', 'www.localhost', 'staging.localhost'].map(ask))).toEqual([own, own, own])
    expect(new Set(host.seen.splice(0))).toEqual(new Set([`https://${name}`]))
    expect(await Promise.all(['127.0.0.1', 'other.localhost'].map(ask))).toEqual(['refused', 'refused'])
    expect(host.seen).toEqual([])

    await page.click('a')
    await page.evaluate(`open('file:///etc/passwd')`)
    await vi.waitFor(() => expect(program.opened()).toEqual(['https://example.com/new']), SOON)
    await page.evaluate('before = true')
    await page.evaluate('void shellBridge.refresh()')
    await page.waitForFunction('globalThis.before === undefined')
    await seeTitles(PAGE)
    await program.stop()
    host.stop()
  },
)

test('the window keeps its position, size and maximized state after a restart', { timeout: 60_000 }, async () => {
  const first = await start()
  await first.page.evaluate('shellBridge.hideSplashScreen()')
  const window = await windowOf(first.page)
  await window.change({ width: 500, height: 400 })
  await vi.waitFor(
    async () => expect(await first.page.evaluate('[innerWidth, innerHeight]')).toEqual([1025, 769]),
    SOON,
  )
  await window.change({ left: 300, top: 0, width: 1200, height: 850 })
  await vi.waitFor(() => expect(first.windowState()).toMatchObject({ x: 300, width: 1200, height: 850 }), SOON)
  const place = await window.read()
  await first.stop()

  const second = await start()
  await second.page.evaluate('shellBridge.hideSplashScreen()')
  const again = await windowOf(second.page)
  await vi.waitFor(async () => expect(await again.read()).toEqual(place), SOON)
  await again.change({ windowState: 'maximized' })
  await vi.waitFor(() => expect(second.windowState()).toMatchObject({ width: 1200, isMaximized: true }), SOON)
  await second.stop()

  const third = await start()
  await third.page.evaluate('shellBridge.hideSplashScreen()')
  const maximized = await windowOf(third.page)
  await vi.waitFor(async () => expect(await maximized.read()).toMatchObject({ windowState: 'maximized' }), SOON)
  await third.stop()
})

test(
  'a page that never hides the splash screen appears anyway, and closing it ends the program',
  { timeout: 60_000 },
  async () => {
    const program = await start()
    await seeTitles(SPLASH)
    await seeTitles(PAGE)
    await program.page.close()
    await program.ended
  },
)

test('the program keeps running when its output streams are closed', { timeout: 60_000 }, async () => {
  const { child, page, stop } = await start()
  for (const output of [child.stdout, child.stderr]) output.destroy()
  // Each call writes a line of output.
  for (let times = 0; times < 3; times++) await page.evaluate('shellBridge.hideSplashScreen()')
  await stop()
})

test.each(['program', 'browser'] as const)('no process outlives a killed %s', { timeout: 60_000 }, async killed => {
  const program = await start()
  const browsers = program.browsers()
  expect(browsers.length).toBeGreaterThan(1)
  if (killed === 'program') program.child.kill('SIGKILL')
  else process.kill(Math.min(...browsers), 'SIGKILL')
  await program.ended
  await vi.waitFor(() => expect(program.browsers()).toEqual([]), SOON)
})
