import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openPlatform } from '#app/platform/index.ts'
import { chromium } from 'playwright-core'
import { expect, it, onTestFinished, vi } from 'vitest'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { startDisplay } from './display.ts'

it('the error window shows the error as plain text until its button is clicked', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'error-box-'))
  const display = await startDisplay()
  vi.stubEnv('DISPLAY', display.name)
  const program = join(folder, 'browser')
  writeFileSync(program, `#!/bin/sh\nexec '${findChromium()}' --remote-debugging-port=0 "$@"\n`)
  chmodSync(program, 0o755)
  const profile = join(folder, 'profile')
  const pages = { origin: 'https://app.test.localhost', folders: [], policy: "script-src 'self'" }
  const platform = (await openPlatform({ pages, profile, program, icon: '', localHosts: [] }))!
  onTestFinished(async () => {
    await platform.quit()
    display.stop()
    // The browser's last processes still write files for a moment.
    await vi.waitFor(() => rmSync(folder, { recursive: true, force: true }), 10_000)
  })

  const text = 'Error: <b>no release</b>\n    at check'
  const closed = vi.fn()
  const shown = platform.showError('Error: ', text).then(closed)
  const [port] = readFileSync(join(profile, 'DevToolsActivePort'), 'utf8').split('\n')
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
  const findBox = () => browser.contexts()[0]!.pages()[0]!
  await vi.waitFor(async () => expect(await findBox().title()).toBe('Error:'), 10_000)
  expect(await findBox().locator('pre').textContent()).toBe(text)
  expect(closed).not.toHaveBeenCalled()
  // The window may close before the click returns.
  void findBox()
    .locator('button')
    .click()
    .catch(() => {})
  await shown
})
