/** Options of `npm start`. Plain JavaScript without packages, because it runs before any are installed. */
import { parseArgs } from 'node:util'

const helpFor = folder => `npm start -- [options]
  --port NUMBER   where the server listens, on this machine only (4760; 0 picks a free port)
  --data FOLDER   where it keeps everything (${folder})
  --empty         starts new data without the example accounts
  --no-window     only serves: open the page in a browser`

/** Returns the options. Exits after printing the help or an error. `folder` is the default data folder. */
export function readOptions(folder) {
  try {
    const { values } = parseArgs({
      options: {
        port: { type: 'string', default: '4760' },
        data: { type: 'string', default: folder },
        empty: { type: 'boolean' },
        'no-window': { type: 'boolean' },
        help: { type: 'boolean', short: 'h' },
      },
    })
    const port = Number(values.port)
    if (!(port >= 0 && port < 65_536)) throw new Error('--port must be a number below 65536.')
    if (!values.help) return { ...values, port }
  } catch (error) {
    console.error(`${error.message}\n\n${helpFor(folder)}`)
    process.exit(1)
  }
  console.log(helpFor(folder))
  process.exit()
}
