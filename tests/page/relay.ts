/** Simulates network faults between a page and its server. */
import { createServer, request } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, afterEach, beforeAll } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import type { Site } from './browser.ts'

type Way = 'toServer' | 'toPage'
const BOTH: Way[] = ['toServer', 'toPage']

/** A proxy for pages that are opened at its `address`. Its faults affect only their WebSocket connections. */
export type Relay = Awaited<ReturnType<typeof startRelay>>

/** Starts a relay for the tests of a file, and resets its faults after each test. */
export function useRelay(site: Site) {
  const relay = {} as Relay
  beforeAll(async () => void Object.assign(relay, await startRelay(site.server.port)))
  afterEach(() => relay.mend?.())
  afterAll(() => relay.close?.())
  return relay
}

export async function startRelay(port: number) {
  const faults = new Faults()
  const lines = new Set<Line>()
  const callers = new Set<Socket>()

  const http = createServer((incoming, outgoing) => {
    const { method, url: path, headers } = incoming
    const passed = request({ host: '127.0.0.1', port, method, path, headers }, answer => {
      outgoing.writeHead(answer.statusCode!, answer.headers)
      answer.pipe(outgoing)
    })
    passed.on('error', () => outgoing.destroy())
    incoming.pipe(passed)
  })
  http.on('connection', socket => {
    callers.add(socket)
    socket.on('close', () => callers.delete(socket))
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
      const line = new Line(page, new WebSocket(`ws://127.0.0.1:${port}${incoming.url}`), faults)
      lines.add(line)
      page.on('close', () => lines.delete(line))
    })
  })
  await new Promise<void>(listening => http.listen(0, '127.0.0.1', listening))

  return {
    address: `http://127.0.0.1:${(http.address() as AddressInfo).port}`,
    faults,
    /** Closes all WebSocket connections immediately. */
    cut() {
      for (const line of lines) line.cut()
    },
    /** Stops delivering data on all current connections, which still seem open. New connections work. */
    silence(ways = BOTH) {
      for (const line of lines) line.silence(ways)
    },
    /** Resets the faults for later frames and connections. Lost frames stay lost, silent connections stay silent. */
    mend() {
      Object.assign(faults, new Faults())
    },
    async close() {
      for (const line of lines) line.cut()
      for (const socket of callers) socket.destroy()
      await new Promise(closed => http.close(closed))
    },
  }
}

/** Faults that apply as soon as they are set. */
class Faults {
  /** Delay of each frame, in milliseconds. */
  delay = { toServer: 0, toPage: 0 }
  /** Number of next frames to drop, on connections that stay open. */
  swallow = { toServer: 0, toPage: 0 }
  /** What happens to new connections: `hang` never responds, and `fail` closes them. */
  handshakes: 'work' | 'hang' | 'fail' = 'work'
}

/** A connection from a page, with the matching connection to the server. */
class Line {
  constructor(
    private readonly page: WebSocket,
    private readonly server: WebSocket,
    private readonly faults: Faults,
  ) {
    const reached = new Promise<void>(done => server.once('open', done))
    this.lead('toServer', page, server, reached)
    this.lead('toPage', server, page, reached)
  }
  cut() {
    this.page.terminate()
    this.server.terminate()
  }
  silence(ways: Way[]) {
    if (ways.includes('toServer')) this.page.pause()
    if (ways.includes('toPage')) this.server.pause()
  }

  /** Forwards frames in their order, even if the delay changes, and then the end of the connection. */
  private lead(way: Way, from: WebSocket, to: WebSocket, before: Promise<void>) {
    let last = before
    const after = (act: () => void) => {
      const due = Date.now() + this.faults.delay[way]
      last = last.then(() => sleep(Math.max(0, due - Date.now()))).then(act)
    }
    from.on('message', (bytes, isBinary) => {
      if (this.faults.swallow[way] > 0) this.faults.swallow[way]--
      else after(() => to.readyState === to.OPEN && to.send(bytes, { binary: isBinary }))
    })
    from.on('close', () => after(() => to.close()))
    // An error is always followed by a `close` event.
    from.on('error', () => {})
  }
}
