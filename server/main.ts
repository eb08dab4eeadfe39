/** `npm run server`: the local server by itself. */
import { parseArgs } from 'node:util'
import { join } from 'node:path'
import { startServer } from './start.ts'

const FOLDER = join(import.meta.dirname, '../data')
const HELP = `npm run server -- [options]
  --port NUMBER   where it listens, on this machine only (4760; 0 picks a free port)
  --data FOLDER   where it keeps everything (${FOLDER})
  --empty         starts new data without the example accounts`

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4760' },
    data: { type: 'string', default: FOLDER },
    empty: { type: 'boolean' },
    help: { type: 'boolean', short: 'h' },
  },
})
if (values.help) {
  console.log(HELP)
  process.exit()
}

const server = await startServer({ ...values, port: Number(values.port), log: console.log })
console.log(`The local server answers at ${server.address}`)
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, async () => {
    await server.close()
    process.exit()
  })
}
