/** `npm run server`: the local server by itself. */
import { parseArgs } from 'node:util'
import { join } from 'node:path'
import { startServer } from './start.ts'

const FOLDER = join(import.meta.dirname, '../data')
const HELP = `npm run server -- [options]
  --port NUMBER   where it listens, on this machine only (4760; 0 picks a free port)
  --data FOLDER   where it keeps everything (${FOLDER})
  --empty         starts new data without the example accounts
  --no-window     only serves, which is all there is so far`

/** Ends the program with what a person can act on. */
function giveUp(reason: string): never {
  console.error(reason)
  process.exit(1)
}

function readOptions() {
  try {
    const { values } = parseArgs({
      options: {
        port: { type: 'string', default: '4760' },
        data: { type: 'string', default: FOLDER },
        empty: { type: 'boolean' },
        'no-window': { type: 'boolean' },
        help: { type: 'boolean', short: 'h' },
      },
    })
    return { ...values, port: Number(values.port) }
  } catch (error) {
    return giveUp(`${(error as Error).message}\n\n${HELP}`)
  }
}

const options = readOptions()
if (options.help) {
  console.log(HELP)
  process.exit()
}
if (!(options.port >= 0 && options.port < 65_536)) giveUp(`--port must be a number below 65536.\n\n${HELP}`)

const server = await startServer({ ...options, log: console.log }).catch(error =>
  giveUp(error.code === 'EADDRINUSE' ? `Port ${options.port} is taken. Choose another with --port.` : error.stack),
)
console.log(`The local server answers at ${server.address}`)
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, async () => {
    await server.close()
    process.exit()
  })
}
