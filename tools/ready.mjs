/**
 * Makes a fresh checkout ready: packages from the lock file, the generated protocol and, with --browser, what the tests need.
 * Plain JavaScript without packages, because it runs before there are any.
 */
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { findChromium, findProgram } from './chromium.mjs'

const home = join(import.meta.dirname, '..')
const run = (command, ...args) =>
  execFileSync(command, args, { cwd: home, stdio: 'inherit', shell: process.platform === 'win32' })

const stamp = join(home, 'node_modules', '.ready')
const locked = createHash('sha256')
  .update(readFileSync(join(home, 'package-lock.json')))
  .digest('hex')
if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== locked) {
  run('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')
  writeFileSync(stamp, locked)
}

const newest = folder => Math.max(...readdirSync(folder).map(name => statSync(join(folder, name)).mtimeMs))
const generated = join(home, 'protocol/types/index.ts')
const changed = Math.max(newest(join(home, 'protocol/schema')), newest(join(home, 'protocol/generate')))
if (!existsSync(generated) || statSync(generated).mtimeMs < changed) run('npm', 'run', '--silent', 'generate')

/** What the tests need beside packages from npm, by the Debian packages that bring it. */
function missingPrograms() {
  const missing = []
  if (!findChromium()) missing.push('chromium', 'chromium-sandbox', 'fonts-dejavu-core', 'fonts-noto-color-emoji')
  // The shell's windows open on a display of the tests' own.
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
    console.error('A Chromium can also be named in the setting CHROMIUM.')
    process.exit(1)
  }
  run('apt-get', 'update', '-qq')
  run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', ...missing)
}
