/**
 * `npm start`: prepares the checkout and starts the newest version of the product. Reads the options first, so that
 * help and errors appear before anything is installed or built.
 */
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { readOptions } from './startOptions.mjs'

const HOME = join(import.meta.dirname, '..')
const [node, , ...options] = process.argv
readOptions(join(HOME, 'data'))

const { status } = spawnSync(node, [join(import.meta.dirname, 'ready.mjs'), '--page'], { stdio: 'inherit' })
if (status !== 0) process.exit(status ?? 1)

const launcher = join(HOME, 'app/updates/start.ts')
process.argv = [node, launcher, 'tools/start.ts', ...options]
await import('tsx')
await import('../app/updates/start.ts')
