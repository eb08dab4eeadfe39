/** Simulates network faults between a page and its server. */
import { createServer, request } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, afterEach, beforeAll } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import type { Site } from './browser.ts'

type Direction = 'toServer' | 'toPage'
const BOTH: Direction[] = ['toServer', 'toPage']

/** A proxy for pages that are opened at its `address`. Its faults affect only their WebSocket connections. */
export type FaultyProxy = Awaited<ReturnType<typeof startFaultyProxy>>

/** Starts a proxy for the tests of a file, and resets its faults after each test. */
export function useFaultyProxy(site: Site) {
  const proxy = {} as FaultyProxy
  beforeAll(async () => void Object.assign(proxy, await startFaultyProxy(site.server.port)))
  afterEach(() => proxy.resetFaults?.())
  afterAll(() => proxy.close?.())
  return proxy
}

export async function startFaultyProxy(port: number) {
  const faults = new Faults()
  const connections = new Set<ProxiedConnection>()
  const clientSockets = new Set<Socket>()

  const http = createServer((incoming, outgoing) => {
    const { method, url: path, headers } = incoming
    const forwarded = request({ host: '127.0.0.1', port, method, path, headers }, response => {
      outgoing.writeHead(response.statusCode!, response.headers)
      response.pipe(outgoing)
    })
    forwarded.on('error', () => outgoing.destroy())
    incoming.pipe(forwarded)
  })
  http.on('connection', socket => {
    clientSockets.add(socket)
    socket.on('close', () => clientSockets.delete(socket))
  })
  const sockets = new WebSocketServer({ noServer: true })
  http.on('upgrade', async (incoming, socket, head) => {
    socket.on('error', () => {})
    const { handshakes, delay } = faults
    if (handshakes === 'hang') return
    if (handshakes === 'fail') return socket.destroy()
    await sleep(delay.toServer + delay.toPage)
    if (socket.destroyed) return
    sockets.handleUpgrade(incoming, socket, head, page => {
      const connection = new ProxiedConnection(page, new WebSocket(`ws://127.0.0.1:${port}${incoming.url}`), faults)
      connections.add(connection)
      page.on('close', () => connections.delete(connection))
    })
  })
  await new Promise<void>(listening => http.listen(0, '127.0.0.1', listening))

  return {
    address: `http://127.0.0.1:${(http.address() as AddressInfo).port}`,
    faults,
    /** Closes all WebSocket connections immediately. */
    disconnect() {
      for (const connection of connections) connection.disconnect()
    },
    /** Stops delivering data on all current connections, which still seem open. New connections work. */
    stopDelivery(directions = BOTH) {
      for (const connection of connections) connection.stopDelivery(directions)
    },
    /** Resets the faults for later frames and connections. Lost frames stay lost, silent connections stay silent. */
    resetFaults() {
      Object.assign(faults, new Faults())
    },
    async close() {
      for (const connection of connections) connection.disconnect()
      for (const socket of clientSockets) socket.destroy()
      await new Promise(closed => http.close(closed))
    },
  }
}

/** Faults that apply as soon as they are set. */
class Faults {
  /** Delay of each frame, in milliseconds. */
  delay = { toServer: 0, toPage: 0 }
  /** Number of next frames to drop, on connections that stay open. */
  dropNext = { toServer: 0, toPage: 0 }
  /** What happens to new connections: `hang` never responds, and `fail` closes them. */
  handshakes: 'work' | 'hang' | 'fail' = 'work'
}

/** A connection from a page, with the matching connection to the server. */
class ProxiedConnection {
  constructor(
    private readonly page: WebSocket,
    private readonly server: WebSocket,
    private readonly faults: Faults,
  ) {
    const connected = new Promise<void>(done => server.once('open', done))
    this.forward('toServer', page, server, connected)
    this.forward('toPage', server, page, connected)
  }
  disconnect() {
    this.page.terminate()
    this.server.terminate()
  }
  stopDelivery(directions: Direction[]) {
    if (directions.includes('toServer')) this.page.pause()
    if (directions.includes('toPage')) this.server.pause()
  }

  /** Forwards frames in their order, even if the delay changes, and then the end of the connection. */
  private forward(direction: Direction, from: WebSocket, to: WebSocket, before: Promise<void>) {
    let last = before
    const after = (act: () => void) => {
      const due = Date.now() + this.faults.delay[direction]
      last = last.then(() => sleep(Math.max(0, due - Date.now()))).then(act)
    }
    from.on('message', (bytes, isBinary) => {
      if (this.faults.dropNext[direction] > 0) this.faults.dropNext[direction]--
      else after(() => to.readyState === to.OPEN && to.send(bytes, { binary: isBinary }))
    })
    from.on('close', () => after(() => to.close()))
    // An error is always followed by a `close` event.
    from.on('error', () => {})
  }
}
