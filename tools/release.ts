/**
 * `npx tsx tools/release.ts KEY FOLDER`: publishes a signed release of this checkout in the folder of an update feed.
 */
import { createPrivateKey } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { publish } from '../app/updates/publish.ts'
import { publicKeyOf } from '../app/updates/release.ts'

const HOME = join(import.meta.dirname, '..')
const PROGRAM = [
  'package.json',
  'app',
  'dist/page',
  'protocol',
  'public',
  'server',
  'tools/start.ts',
  'tools/startOptions.mjs',
]

const [keyFile, feed] = process.argv.slice(2)
if (!keyFile || !feed) {
  console.error(`npx tsx tools/release.ts KEY FOLDER
  KEY     private key for signing, created once with: openssl genpkey -algorithm ed25519 -out KEY
  FOLDER  folder that the update feed serves at an https address`)
  process.exit(1)
}

/** Returns the installed packages that the program needs at runtime. */
function runtimePackages() {
  const { packages } = JSON.parse(readFileSync(join(HOME, 'package-lock.json'), 'utf8'))
  return Object.entries<{ dev?: boolean; devOptional?: boolean }>(packages)
    .filter(([path, { dev, devOptional }]) => /^node_modules\/(@[^/]+\/)?[^/]+$/.test(path) && !dev && !devOptional)
    .map(([path]) => path)
    .filter(path => existsSync(join(HOME, path)))
}

const missing = PROGRAM.filter(path => !existsSync(join(HOME, path)))
if (missing.length) throw new Error(`Run "npm run build" first. These files are missing: ${missing.join(', ')}`)

const key = createPrivateKey(readFileSync(keyFile))
const { version, archive, size } = await publish(HOME, [...PROGRAM, ...runtimePackages()], feed, key)
console.log(`Version ${version} is in ${feed}: ${archive}, ${(size / 1e6).toFixed(1)} MB`)
console.log(`Apps that install it need the setting MIREVO_UPDATE_KEY=${publicKeyOf(key)}`)
