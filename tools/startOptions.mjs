/** Options of `npm start`. Plain JavaScript without packages, because it runs before any are installed. */
import { parseArgs } from 'node:util'

const helpFor = folder => `npm start -- [options]
  --port NUMBER   port of the local server (default: 4760; 0 picks a free one)
  --data FOLDER   folder for all data (default: ${folder})
  --empty         create new data without the example accounts
  --no-window     run only the server; open the page in a browser yourself`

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
