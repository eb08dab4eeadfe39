import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { promisify } from 'node:util'
import x11 from 'x11'

/** Starts a virtual display with a free number and, by default, a window manager. */
export async function startDisplay({ size = '1920x1080', isManaged = true } = {}) {
  const args = ['-displayfd', '3', '-screen', '0', `${size}x24`, '-nolisten', 'tcp']
  const server = spawn('Xvfb', args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] })
  const name = `:${String(await firstOutput(server, server.stdio[3]!)).trim()}`
  const manager = isManaged ? await startManager(name) : undefined
  return {
    name,
    stop() {
      manager?.kill()
      server.kill()
    },
  }
}

async function startManager(display: string) {
  const manager = spawn('openbox', ['--sm-disable', '--startup', 'echo ready'], {
    stdio: ['ignore', 'pipe', 'ignore'],
    env: { ...process.env, DISPLAY: display },
  })
  await firstOutput(manager, manager.stdout)
  return manager
}

/** Connects to the display in `DISPLAY`. */
async function connect() {
  const display = await promisify(x11.createClient)()
  // A request about a closed window fails. Its own callback gets the error, too.
  display.client.on('error', () => {})
  return display
}

/** Connects to the windows that a task bar would show on the display in `DISPLAY`. */
async function connectWindows() {
  const { client, screen } = await connect()
  const atom = promisify(client.InternAtom.bind(client, false))
  const [list, title, anyType] = [await atom('_NET_CLIENT_LIST'), await atom('_NET_WM_NAME'), 0]
  const read = async (window: number, name: number) =>
    (await promisify(client.GetProperty.bind(client, 0, window, name, anyType, 0, 1000))()).data
  return {
    async ids() {
      const windows = await read(screen[0]!.root, list)
      return Array.from({ length: windows.length / 4 }, (_, index) => windows.readUInt32LE(4 * index))
    },
    titleOf: async (id: number) => String(await read(id, title)),
    restore: (id: number) => client.MapWindow(id),
  }
}

/** Returns a function that reads the titles of the open windows on the display in `DISPLAY`. */
export async function connectTitles() {
  const { ids, titleOf } = await connectWindows()
  return async () => Promise.all((await ids()).map(titleOf))
}

/** Restores minimized windows, which also get the focus. */
export async function restoreWindows() {
  const { ids, restore } = await connectWindows()
  for (const id of await ids()) restore(id)
}

/** Opens a window of another program, which takes the focus. */
export async function openForeignWindow() {
  const { client, screen } = await connect()
  const window = client.AllocID()
  client.CreateWindow(window, screen[0]!.root, 0, 0, 200, 100)
  client.MapWindow(window)
  return () => client.terminate()
}

async function firstOutput(child: ReturnType<typeof spawn>, output: NodeJS.EventEmitter) {
  const failed = once(child, 'exit').then(() => Promise.reject(new Error(`${child.spawnfile} ended`)))
  failed.catch(() => {})
  const [word] = await Promise.race([once(output, 'data'), failed])
  return word
}
