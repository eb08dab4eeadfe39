/** `npm start`: starts the local server and opens the product in a window that connects to it. */
import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { onShutdownRequest } from '#app/shutdown.ts'
import { makeFolder } from '#app/folder.ts'
import type { Shell } from '#app/shell.ts'
import { INSTALLATION_FOLDER, reportReady } from '#app/updates/launcherChannel.ts'
import { isDamaged } from '#server/data/damage.ts'
import { FolderInUse } from '#server/data/folderInUse.ts'
import { EXAMPLE, PASSWORD } from '#server/seed/story/people.ts'
import type { RunningServer } from '#server/start.ts'
import { readOptions } from './startOptions.mjs'

const HOME = join(import.meta.dirname, '..')

/** Exits with a message that the user can act on. */
function giveUp(reason: string): never {
  console.error(reason)
  process.exit(1)
}

const options = readOptions(join(INSTALLATION_FOLDER, 'data'))

/** Folder for the shell's data. It is inside the server's data folder, so that another data folder resets both. */
const SHELL = join(options.data, 'shell')

let server: RunningServer | undefined
let shell: Shell | null = null

async function end(): Promise<never> {
  await server?.close()
  process.exit()
}
onShutdownRequest(() => (shell ? shell.quit() : end()))

try {
  makeFolder(options.data)
} catch (error) {
  giveUp(`${(error as Error).message} Choose another folder: npm start -- --data FOLDER`)
}
// Do both at once: reading the store takes about as long as loading the server.
const [{ startServer }, damaged] = await Promise.all([import('#server/start.ts'), isDamaged(options.data)])
if (damaged)
  giveUp(
    `The server’s data is damaged and can’t be read. Move this folder away and start again to create a new one:\n${resolve(options.data)}`,
  )

/** Starts the server and returns its address. If another program already serves the folder, returns that address. */
async function serve() {
  try {
    server = await startServer({ ...options, log: console.log })
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException
    if (code === 'EADDRINUSE')
      giveUp(`Port ${options.port} is already in use. Choose another one: npm start -- --port NUMBER`)
    if (!(error instanceof FolderInUse)) return giveUp(`The local server could not be started: ${message}`)
    if (options['no-window'])
      giveUp(`${message} To start another one, choose another folder: npm start -- --data FOLDER`)
    console.log(message)
    return error.address
  }
  console.log(`The local server is running at ${server.address}`)
  console.log(`Emails are not sent, but shown at ${server.address}/mail`)
  if (server.data.addresses.get(EXAMPLE)) console.log(`Sign in as ${EXAMPLE} with the password ${PASSWORD}`)
  return server.address
}

/** Maximum time to wait for a server that was already running, in milliseconds. */
const SERVER_TIMEOUT = 5000

/** Opens the product's window. Returns null if no window can open or if one is already open. */
async function openWindow(address: string) {
  try {
    const { startShell } = await import('#app/start.ts')
    const signal = AbortSignal.timeout(SERVER_TIMEOUT)
    const response = await fetch(`${address}/settings.json`, { signal }).catch(() =>
      giveUp(`The server at ${address} does not respond. End it first.`),
    )
    const { webHost, debugAccountIds } = await response.json()
    const opened = await startShell(SHELL, {
      webHost,
      assetHost: webHost,
      gifHost: webHost,
      debugAccounts: debugAccountIds.join(' '),
      statusAddress: `${address}/statuses.json`,
      // Until the page is built, show the server's page, which says so.
      ...(!existsSync(join(HOME, 'dist/page/index.html')) && { page: address }),
    })
    if (!opened) console.log('The window is already open and was brought to the front.')
    return opened
  } catch (error) {
    console.log((error as Error).message)
    console.log(`No window could be opened. Open ${address} in a browser instead.`)
    return null
  }
}

const address = await serve()
if (!options['no-window']) shell = await openWindow(address)
await reportReady()
await shell?.ended
// Without a window, keep the local server running.
if (shell || !server) await end()
