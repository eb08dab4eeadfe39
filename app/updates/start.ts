import { join } from 'node:path'
import { launch } from './launcher.ts'

process.exitCode = await launch(join(import.meta.dirname, '../..'), process.argv.slice(2))
