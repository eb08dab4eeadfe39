/** Tests `npm start`: its help, its end, and a start beside a running server. */
import { execFileSync } from 'node:child_process'
import { cpSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { spawnServer } from '#server/testing.ts'
import { commandFor, newFolder, startProgram, useProgramFolder } from './program.ts'

const SOON = { timeout: 15_000, interval: 50 }
const PAGE = 'Test page'

const folder = useProgramFolder()

test('npm start shows its help before packages are installed', () => {
  const bare = newFolder()
  onTestFinished(() => rmSync(bare, { recursive: true }))
  for (const file of ['npmStart.mjs', 'startOptions.mjs'])
    cpSync(join(import.meta.dirname, '../../tools', file), join(bare, file))
  expect(execFileSync(process.execPath, [join(bare, 'npmStart.mjs'), '--help'], { encoding: 'utf8' })).toMatch(
    /^npm start -- \[options\]\n/,
  )
})

test.each([
  ['closing the terminal', (shell: number) => process.kill(-shell, 'SIGHUP')],
  ['ending the shell process', (shell: number) => process.kill(shell, 'SIGTERM')],
])('%s ends the whole program, and the page still saves its text', { timeout: 60_000 }, async (_, end) => {
  const person = newFolder()
  onTestFinished(() => rmSync(person, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 }))
  // Started as npm does it, in a separate process session like that of a terminal.
  const line = `${commandFor('app/updates/start.ts').join(' ')}; exit`
  const start = () => startProgram(person, { npm_lifecycle_event: 'start' }, ['setsid', 'sh', '-c', line])
  const program = await start()
  const page = await program.findPage(PAGE)
  await page.evaluate(`addEventListener('pagehide', () => (localStorage.kept = 'a draft'))`)
  end(program.child.pid!)
  await vi.waitFor(() => expect(program.browsers()).toEqual([]), SOON)

  const next = await start()
  expect(await (await next.findPage(PAGE)).evaluate('localStorage.kept')).toBe('a draft')
  await next.stop()
  await vi.waitFor(() => expect(next.browsers()).toEqual([]), SOON)
})

test('npm start opens a window on a server that already uses the data folder', { timeout: 60_000 }, async () => {
  const { child, address } = await spawnServer(folder)
  onTestFinished(() => void child.kill())
  const command = commandFor('tools/start.ts', '--port', '0', '--data', folder)
  const program = await startProgram(join(folder, 'shell'), {}, command)
  const page = await program.findPage(PAGE)
  const settings = await page.evaluate(`fetch('/settings.json').then(response => response.json())`)
  expect(settings).toMatchObject({ webHost: new URL(address).host })
  expect(program.output()).toContain(`A server is already using this folder, at ${address}.`)
  await program.stop()
})
