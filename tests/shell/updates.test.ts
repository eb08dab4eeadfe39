/** Tests updates of the installed program, with a local feed that offers a signed release on demand. */
import { generateKeyPairSync } from 'node:crypto'
import { cpSync, existsSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { publish } from '#app/updates/publish.ts'
import { publicKeyOf } from '#app/updates/release.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startDisplay } from './display.ts'
import { commandFor, newFolder, startProgram } from './program.ts'

const ROOT = join(import.meta.dirname, '../..')
const SOON = { timeout: 30_000, interval: 50 }
const folder = newFolder()
const { privateKey } = generateKeyPairSync('ed25519')

function install(name: string, version: string) {
  const home = join(folder, name)
  for (const part of ['app', 'public']) cpSync(join(ROOT, part), join(home, part), { recursive: true })
  writeFileSync(join(home, 'package.json'), JSON.stringify({ version, type: 'module' }))
  return home
}

test('an update waits while the page has unsaved text, and is then installed', { timeout: 90_000 }, async () => {
  const display = await startDisplay()
  vi.stubEnv('DISPLAY', display.name)
  const home = install('home', '1.0.0')
  symlinkSync(join(ROOT, 'node_modules'), join(home, 'node_modules'))
  const feed = join(folder, 'feed')
  await publish(install('next', '1.0.1'), ['package.json', 'app', 'public'], feed, privateKey)

  let offer = () => {}
  const offered = new Promise<void>(resolve => (offer = resolve))
  const server = createServer(async (request, response) => {
    await offered
    const file = join(feed, request.url!)
    response.end(existsSync(file) && readFileSync(file))
  }).listen(0, '127.0.0.1')
  await vi.waitFor(() => expect(server.listening).toBe(true))
  onTestFinished(async () => {
    server.close()
    display.stop()
    await vi.waitFor(() => rmSync(folder, { recursive: true, force: true }), SOON)
  })

  const settings = {
    MIREVO_UPDATE_FEED: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    MIREVO_UPDATE_KEY: publicKeyOf(privateKey),
  }
  const program = await startProgram(join(folder, 'person'), settings, commandFor(join(home, 'app/updates/start.ts')))
  const page = await program.findPage('Test page')
  await page.evaluate(`
    document.body.append(Object.assign(document.createElement('textarea'), { id: 'text' }))
    addEventListener('beforeunload', event => text.value && event.preventDefault())
    addEventListener('pagehide', () => (localStorage.kept = 'a draft'))`)
  await page.fill('#text', 'half a sen')
  offer()
  await vi.waitFor(() => expect(program.output()).toContain('AUTO UPDATE DOWNLOADED'), SOON)
  // Long enough for the shell to ask the page twice.
  await page.waitForTimeout(6000)
  expect(await page.inputValue('#text')).toBe('half a sen')

  await page.fill('#text', '')
  await vi.waitFor(() => expect(program.output()).toContain('Starting version 1.0.1'), SOON)
  await vi.waitFor(() => expect(program.output()).toContain('UPDATE NOT AVAILABLE'), SOON)
  const restarted = await program.findPage('Test page')
  expect(await restarted.locator('#text').count()).toBe(0)
  expect(await restarted.evaluate('localStorage.kept')).toBe('a draft')
  await program.stop()
})
