/** `tsx app/updates/start.ts PROGRAM [options]` starts the newest version of a program in this installation. */
import { join } from 'node:path'
import { launch } from './launcher.ts'
import { endWithNpm } from './npm.ts'

const [path = 'app/main.ts', ...args] = process.argv.slice(2)
void endWithNpm()
process.exitCode = await launch({ home: join(import.meta.dirname, '../..'), path, args })
