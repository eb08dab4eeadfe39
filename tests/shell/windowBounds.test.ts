/** Tests the whole program on small screens, with page zoom and with a full disk. */
import { rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startDisplay } from './display.ts'
import { newFolder, startProgram } from './program.ts'

const SOON = { timeout: 15_000, interval: 50 }

async function prepare(options: Parameters<typeof startDisplay>[0], windowState?: object) {
  const display = await startDisplay(options)
  vi.stubEnv('DISPLAY', display.name)
  const folder = newFolder()
  if (windowState) writeFileSync(join(folder, 'settings.json'), JSON.stringify({ 'windowState.main': windowState }))
  onTestFinished(() => {
    display.stop()
    rmSync(folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 })
  })
  return folder
}

async function start(folder: string, scale?: number) {
  const program = await startProgram(folder, {}, undefined, scale)
  const page = await program.findPage('Test page')
  await page.evaluate('shellBridge.hideSplashScreen()')
  await vi.waitFor(() => expect(program.windowState()).toHaveProperty('x'), SOON)
  return { ...program, page }
}

const boundsOf = (page: Page) =>
  page.evaluate(() => ({ x: screenX, y: screenY, width: outerWidth, height: outerHeight }))

/** Waits until the window manager stops moving and resizing the new window, and the program has stored its bounds. */
async function settledBounds({ page, windowState }: Awaited<ReturnType<typeof start>>) {
  let seen: unknown
  const rest = async () => {
    const before = seen
    const { width, height, ...corner } = await boundsOf(page)
    seen = { width, height, corner, kept: windowState() }
    expect(windowState()).toMatchObject({ width, height })
    expect(seen).toEqual(before)
  }
  await vi.waitFor(rest, { ...SOON, interval: 500 })
  return boundsOf(page)
}

async function zoom(page: Page, factor: number) {
  const [helper] = page.context().serviceWorkers()
  await helper!.evaluate(`chrome.tabs.query({}).then(([tab]) => chrome.tabs.setZoom(tab.id, ${factor}))`)
  await page.waitForFunction(`devicePixelRatio === ${factor}`)
}

const OFF_SCREEN = { x: -900, y: 700, width: 1100, height: 800, isMaximized: false }
const ODD = { x: 101, y: 57.5, width: 1101, height: 801, isMaximized: false }

test.each([
  { size: '800x480' },
  { size: '1440x900', state: OFF_SCREEN },
  { size: '1440x900', isManaged: false, state: OFF_SCREEN },
  { size: '1366x768', scale: 2 },
  { size: '2880x1800', scale: 2, state: ODD },
  { size: '1280x720', factor: 2.5 },
  { size: '1440x900', factor: 0.5 },
])('the window fits the screen and keeps its place after a restart: %j', { timeout: 90_000 }, async given => {
  const { size, isManaged, state, scale = 1, factor } = given
  const folder = await prepare({ size, isManaged }, state)
  const first = await start(folder, scale)
  const [width, height] = size.split('x').map(pixels => Number(pixels) / scale)
  const isWithin = async () => {
    const bounds = await boundsOf(first.page)
    expect(Math.min(bounds.x, bounds.y)).toBeGreaterThanOrEqual(0)
    expect(bounds.x + bounds.width).toBeLessThanOrEqual(width!)
    expect(bounds.y + bounds.height).toBeLessThanOrEqual(height!)
  }
  await vi.waitFor(isWithin, SOON)
  if (factor) await zoom(first.page, factor)
  const bounds = await settledBounds(first)
  await first.stop()
  const kept = first.windowState()

  const second = await start(folder, scale)
  await vi.waitFor(async () => expect(await boundsOf(second.page)).toEqual(bounds), SOON)
  await second.stop()
  expect(second.windowState()).toEqual(kept)
})

test('the program keeps running if a full disk prevents storing the window bounds', { timeout: 60_000 }, async () => {
  const folder = await prepare({})
  const { page, output, stop } = await start(folder)
  symlinkSync('/dev/full', join(folder, 'settings.json.new'))
  const session = await page.context().newCDPSession(page)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  await session.send('Browser.setWindowBounds', { windowId, bounds: { left: 300, top: 200 } })
  await vi.waitFor(() => expect(output()).toContain('no space left on device'), SOON)
  expect(await page.title()).toBe('Test page')
  await stop()
})
