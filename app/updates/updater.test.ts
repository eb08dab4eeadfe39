import { spawn } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import { cpSync, existsSync, mkdtempSync, readFileSync, readdirSync, symlinkSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { create } from 'tar'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { announce, publish } from './publish.ts'
import { MACHINE, publicKeyOf, releaseFile } from './release.ts'
import { Updater } from './updater.ts'

const { privateKey } = generateKeyPairSync('ed25519')
const stranger = generateKeyPairSync('ed25519')
let folder: string
let feed: string
let address: string
/** Number of bytes after which a download breaks off. */
let cut = Infinity
let close: () => void

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'mirevo-updates-'))
  feed = join(folder, 'feed')
  cut = Infinity
  const server = createServer((request, response) => {
    const file = join(feed, request.url!)
    if (!existsSync(file)) return response.writeHead(404).end()
    const content = readFileSync(file)
    if (!file.endsWith('.gz') || cut > content.length) return response.end(content)
    response.writeHead(200, { 'content-length': content.length })
    response.write(content.subarray(0, cut), () => response.destroy())
  })
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  close = () => server.close()
})

afterEach(async () => {
  close()
  await rm(folder, { recursive: true, force: true })
})

/** Writes a small program that updates itself, with `first` as its first line. */
function writeProgram(name: string, version: string, first = '') {
  const home = join(folder, name)
  cpSync(import.meta.dirname, join(home, 'app/updates'), { recursive: true })
  writeFileSync(join(home, 'package.json'), JSON.stringify({ version, type: 'module' }))
  writeFileSync(
    join(home, 'main.ts'),
    `${first}
    import { reportReady, onLauncherDisconnect } from './app/updates/launcherChannel.ts'
    import { startUpdates } from './app/updates/updates.ts'
    console.log('RUNNING ${version}', ...process.argv.slice(2))
    setInterval(() => {}, 1000)
    onLauncherDisconnect(() => process.exit())
    await reportReady()
    startUpdates({
      feed: '${address}',
      publicKey: '${publicKeyOf(privateKey)}',
      canRestart: async () => true,
      showNotification: async title => console.log('NOTICE', title),
      showError: async (title, text) => console.log(title, text),
      quit: async () => process.exit(),
    })`,
  )
  return home
}

/** Timeout in milliseconds. Programs start slowly on a busy machine. */
const TEST_TIMEOUT = 30_000

/** Runs a program until it prints this text, and returns its output by line. */
async function runUntil(home: string, text: string) {
  symlinkSync(join(import.meta.dirname, '../../node_modules'), join(home, 'node_modules'))
  const program = spawn(process.execPath, ['--import', 'tsx', 'app/updates/start.ts', 'main.ts', '--quick'], {
    cwd: home,
  })
  let output = ''
  for (const stream of [program.stdout, program.stderr]) {
    stream.on('data', data => {
      output += data
      if (output.includes(text)) program.kill()
    })
  }
  await new Promise(ended => program.on('close', ended))
  return output
    .replaceAll(/ \d{13}$/gm, '')
    .trim()
    .split('\n')
}

test('installs a signed release and restarts', { timeout: TEST_TIMEOUT }, async () => {
  const home = writeProgram('home', '1.3.9')
  await publish(writeProgram('next', '1.3.10'), ['package.json', 'main.ts', 'app'], feed, privateKey)
  expect(await runUntil(home, 'NOT AVAILABLE')).toEqual([
    'RUNNING 1.3.9 --quick',
    'CHECKING FOR UPDATE',
    'UPDATE AVAILABLE',
    'NOTICE Mirevo',
    'AUTO UPDATE DOWNLOADED',
    `Starting version 1.3.10 from ${home}/dist/versions`,
    'RUNNING 1.3.10 --quick',
    'CHECKING FOR UPDATE',
    'UPDATE NOT AVAILABLE',
  ])
})

test(
  'starts the previous version when a release fails to start, and doesn’t download the release again',
  { timeout: TEST_TIMEOUT },
  async () => {
    const home = writeProgram('home', '1.3.9')
    const broken = writeProgram('next', '1.3.10', 'process.exit(3)')
    await publish(broken, ['package.json', 'main.ts', 'app'], feed, privateKey)
    const output = await runUntil(home, 'NOT AVAILABLE')
    expect(output.slice(-4)).toEqual([
      'Version 1.3.10 failed to start. Starting the previous version instead.',
      'RUNNING 1.3.9 --quick',
      'CHECKING FOR UPDATE',
      'UPDATE NOT AVAILABLE',
    ])
  },
)

const ARCHIVE = `mirevo-2.0.0-${MACHINE}.tar.gz`

function change(file: string, how: (content: string) => string) {
  const path = join(feed, file)
  writeFileSync(path, how(readFileSync(path, 'latin1')), 'latin1')
}

/** Packs and signs an archive with entries that `publish` never creates. */
async function pack(home: string, path: string) {
  await create({ file: join(feed, ARCHIVE), cwd: home, gzip: true, preservePaths: true }, ['package.json', path])
  await announce(feed, ARCHIVE, '2.0.0', privateKey)
}

test.each<[string, string, (home: string) => unknown]>([
  ['a signature by another key', 'invalid signature', () => announce(feed, ARCHIVE, '2.0.0', stranger.privateKey)],
  ['a changed description', 'invalid signature', () => change(releaseFile(), text => text.replace('2.0.0', '2.0.1'))],
  ['a changed archive', 'doesn’t match its signature', () => change(ARCHIVE, text => text.replace(/.$/s, 'x'))],
  ['an interrupted download', 'could not be downloaded', () => (cut = 100)],
  ['an archive that is too short', 'was interrupted', () => change(ARCHIVE, text => text.slice(0, 100))],
  ['an archive that is too long', 'larger than', () => change(ARCHIVE, text => `${text}x`)],
  ['a missing archive', 'status 404', () => rm(join(feed, ARCHIVE))],
  ['an entry outside its folder', "'..'", home => pack(home, '../secret')],
  [
    'a link to a path outside its folder',
    'absolute linkpath',
    home => {
      symlinkSync('/etc', join(home, 'out'))
      return pack(home, 'out')
    },
  ],
])('rejects %s and keeps the existing versions', async (_, reason, spoil) => {
  writeFileSync(join(folder, 'secret'), '')
  const home = writeProgram('next', '2.0.0')
  await publish(home, ['package.json', 'main.ts'], feed, privateKey)
  await spoil(home)

  const versions = join(folder, 'versions')
  cpSync(home, join(versions, '1.3.8'), { recursive: true })
  const errors: unknown[] = []
  const updater = new Updater({ feed: address, publicKey: publicKeyOf(privateKey), version: '1.3.9', versions })
  await updater.on('error', error => errors.push(error)).check()
  expect(errors).toEqual([expect.objectContaining({ message: expect.stringContaining(reason) })])
  expect(readdirSync(versions)).toEqual(['1.3.8'])
})

test.each([
  ['1.3.9', 'downloaded'],
  ['1.3.10', 'notAvailable'],
  ['1.4.0', 'notAvailable'],
] as const)('reports release 1.3.10 to version %s as %s', async (version, expected) => {
  await publish(writeProgram('next', '1.3.10'), ['package.json'], feed, privateKey)
  const versions = join(folder, 'versions')
  const updater = new Updater({ feed: address, publicKey: publicKeyOf(privateKey), version, versions })
  const told: string[] = []
  for (const event of ['notAvailable', 'downloaded', 'error'] as const) updater.on(event, () => told.push(event))
  await updater.check()
  expect(told).toEqual([expected])
})
