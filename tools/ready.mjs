/**
 * Prepares a checkout: installs the packages from the lock file and generates the protocol. With --page, it also builds
 * the page; with --browser, it also installs the programs that the tests need. Skips whatever is up to date.
 * Plain JavaScript without packages, because it runs before any are installed.
 */
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { findChromium, findProgram } from '../app/platform/chromium/findChromium.mjs'

const home = join(import.meta.dirname, '..')
/** Runs a command and exits if it fails. Prints nothing more, since the command has already printed the reason. */
function run(command, ...args) {
  const { status, error } = spawnSync(command, args, {
    cwd: home,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (error) throw error
  if (status !== 0) process.exit(status ?? 1)
}

const stamp = join(home, 'node_modules', '.ready')
const lockHash = createHash('sha256')
  .update(readFileSync(join(home, 'package-lock.json')))
  .digest('hex')
if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== lockHash) {
  console.log('Installing packages, which takes a minute the first time ...')
  run('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')
  writeFileSync(stamp, lockHash)
}

const madeAt = path => (existsSync(path) ? statSync(path).mtimeMs : 0)
/** Returns the latest modification time of these files and of everything in these folders. */
const changedAt = paths =>
  Math.max(
    ...paths.map(path => {
      const found = statSync(path)
      const inside = found.isDirectory() ? readdirSync(path).map(name => join(path, name)) : []
      return Math.max(found.mtimeMs, changedAt(inside))
    }),
  )
const inHome = (...names) => names.map(name => join(home, name))

if (madeAt(join(home, 'protocol/types/index.ts')) < changedAt(inHome('protocol/schema', 'protocol/generate')))
  run('npm', 'run', '--silent', 'generate')

if (process.argv.includes('--page')) {
  const page = join(home, 'dist/page/index.html')
  const sources = inHome('protocol', 'client', 'ui', 'index.html', 'vite.config.ts', 'package-lock.json')
  if (madeAt(page) < changedAt(sources)) {
    console.log('Building the page ...')
    const began = new Date()
    run('npx', 'vite', 'build', '--logLevel', 'warn')
    // Changes made during the build may not be in it.
    utimesSync(page, began, began)
  }
}

/** Returns the Debian packages of the programs that the tests need and that are missing. */
function missingPrograms() {
  const missing = []
  if (!findChromium()) missing.push('chromium', 'chromium-sandbox', 'fonts-dejavu-core', 'fonts-noto-color-emoji')
  // The tests open the shell's windows on a virtual display.
  if (process.platform === 'linux') {
    if (!findProgram('Xvfb')) missing.push('xvfb')
    for (const name of ['openbox', 'openssl']) if (!findProgram(name)) missing.push(name)
  }
  return missing
}

const missing = process.argv.includes('--browser') ? missingPrograms() : []
if (missing.length) {
  if (!existsSync('/etc/debian_version') || process.getuid?.() !== 0) {
    console.error(`The tests need these programs: ${missing.join(', ')}.`)
    console.error('If Chromium is installed elsewhere, set CHROMIUM to its path.')
    process.exit(1)
  }
  run('apt-get', 'update', '-qq')
  run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', ...missing)
}
