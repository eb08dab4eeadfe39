/** `npm start`: the local server, and the product in a window of its own that speaks to it. */
import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { makeFolder } from '#app/folder.ts'
import { INSTALLED, reportStart } from '#app/updates/launched.ts'
import { EXAMPLE, PASSWORD } from '#server/seed/story/people.ts'
import { isDamaged } from '#server/data/damage.ts'

const HOME = join(import.meta.dirname, '..')
const FOLDER = join(INSTALLED, 'data')
const HELP = `npm start -- [options]
  --port NUMBER   where the server listens, on this machine only (4760; 0 picks a free port)
  --data FOLDER   where it keeps everything (${FOLDER})
  --empty         starts new data without the example accounts
  --no-window     only serves: open the page in a browser`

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

/** Beside the data that it belongs to, so that another folder is another beginning for both. */
const SHELL = join(options.data, 'shell')

function leaveToRunning(): never {
  console.log('The program runs already: its window comes forward.')
  process.exit()
}

try {
  makeFolder(options.data)
} catch (error) {
  giveUp(`${(error as Error).message} Choose another folder: npm start -- --data FOLDER`)
}
// Reading the store takes about as long as loading the server.
const [{ startServer }, damaged] = await Promise.all([import('#server/start.ts'), isDamaged(options.data)])
if (damaged)
  giveUp(
    `The server’s data is damaged and can’t be read. Move this folder away, and the next start makes a new one:\n${resolve(options.data)}`,
  )

const server = await startServer({ ...options, log: console.log }).catch(async error => {
  if (error.code !== 'EADDRINUSE') return giveUp(`The local server doesn't start: ${error.message}`)
  if (!options['no-window'] && (await (await import('#app/start.ts')).callRunningShell(SHELL))) return leaveToRunning()
  return giveUp(`Port ${options.port} is taken, perhaps by this program. Choose another: npm start -- --port NUMBER`)
})
console.log(`The local server answers at ${server.address}`)
console.log(`What it would mail is at ${server.address}/mail`)
if (server.data.addresses.get(EXAMPLE)) console.log(`Sign in as ${EXAMPLE} with the password ${PASSWORD}`)

/** Null where no window can open: then the server goes on by itself. */
async function openWindow() {
  if (options['no-window']) return null
  const { startShell } = await import('#app/start.ts')
  const { debugAccountIds } = await import('#server/people.ts')
  const host = `127.0.0.1:${server.port}`
  const given = {
    webHost: host,
    assetHost: host,
    gifHost: host,
    debugAccounts: debugAccountIds(server.data).join(' '),
    statusAddress: `${server.address}/statuses.json`,
    // Until the page is built, the server says so.
    ...(!existsSync(join(HOME, 'dist/page/index.html')) && { page: server.address }),
  }
  try {
    const shell = await startShell(SHELL, given)
    if (shell) return shell
    await server.close()
    return leaveToRunning()
  } catch (error) {
    console.log((error as Error).message)
    console.log(`No window opens. Open ${server.address} in a browser.`)
    return null
  }
}

async function end(): Promise<never> {
  await server.close()
  process.exit()
}
const shell = await openWindow()
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => (shell ? shell.quit() : end()))
await reportStart()
if (shell) {
  await shell.ended
  await end()
}
