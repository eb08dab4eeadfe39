/** Part of `npm run bench`: editing a look with 1,000 boxes, every third with a text, in a real browser. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { measure } from './measure.ts'

const FRAMES = 200
const EDITS = [200, 2000] as const

process.env.NODE_ENV = 'production'
const outDir = mkdtempSync(join(tmpdir(), 'mirevo-look-'))
const configFile = join(import.meta.dirname, '../../vite.config.ts')
const site = { root: join(import.meta.dirname, 'lookCanvas'), logLevel: 'error', build: { outDir } } as const
await build({ ...site, configFile, build: { outDir, emptyOutDir: true } })
const server = await preview({ ...site, configFile: false, preview: { port: 0 } })
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--disable-gpu'] })

for (const deviceScaleFactor of [1, 2]) {
  const page = await browser.newPage({ viewport: { width: 1280, height: 860 }, deviceScaleFactor })
  await page.goto(server.resolvedUrls!.local[0]!)
  await page.locator('.torvel-canvas').waitFor()
  await page.waitForTimeout(1000)
  const bench = await measure(page)

  /** Runs one step per rendered frame, so that steps don't queue up. */
  async function everyFrame(frames: number, act?: (frame: number) => Promise<unknown>) {
    for (let frame = 0; frame < frames; frame++) {
      await act?.(frame)
      await page.evaluate(() => new Promise(requestAnimationFrame))
    }
  }
  const work = (act?: (frame: number) => Promise<unknown>) => bench.work(FRAMES, () => everyFrame(FRAMES, act))
  /** Moves the mouse a pixel further with each frame, within a small area. */
  const moveOn = (frame: number) => page.mouse.move(400 + (frame % 100), 400 + (frame % 70))
  async function drag<Result>(act: () => Promise<Result>) {
    await page.mouse.move(400, 400)
    await page.mouse.down()
    const result = await act()
    await page.mouse.up()
    return result
  }

  const nothing = await work()
  const dragging = await drag(() => work(moveOn))
  const zooming = await work(frame => page.mouse.wheel(0, frame % 40 < 20 ? -20 : 20))
  await page.keyboard.press('Control+3')
  const panning = await drag(() => work(moveOn))
  console.log(
    `Look editor with 1,000 boxes at a pixel ratio of ${deviceScaleFactor}: main thread milliseconds per frame`,
  )
  console.table({ 'no input': nothing, 'drag a box': dragging, zoom: zooming, pan: panning })

  if (deviceScaleFactor === 1) {
    await page.keyboard.press('Control+1')
    const memory: Record<string, unknown> = {}
    for (const edits of EDITS) {
      await drag(() => everyFrame(edits, moveOn))
      memory[`after ${edits} ${edits === EDITS[0] ? 'edits' : 'more'}`] = await bench.memory()
    }
    console.log('Memory use')
    console.table(memory)
  }
  await page.close()
}

await browser.close()
await server.close()
rmSync(outDir, { recursive: true })
