/** For tests of the whole page: what real networks do between it and its server. */
import { createServer, request } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'
import { afterAll, afterEach, beforeAll } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import type { Site } from './browser.ts'

type Way = 'toServer' | 'toPage'
const BOTH: Way[] = ['toServer', 'toPage']

/** A page that is opened at the relay's `address` has its connections led through it. All else passes untouched. */
export type Relay = Awaited<ReturnType<typeof startRelay>>

/** The relay of a test file. A test leaves no faults to the next. */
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
    /** Ends all connections at once. */
    cut() {
      for (const line of lines) line.cut()
    },
    /** All connections seem open from now on, but nothing arrives any more, not even a goodbye. New ones work. */
    silence(ways = BOTH) {
      for (const line of lines) line.silence(ways)
    },
    /** What comes from now on arrives. What was lost stays lost, and who is silent stays so. */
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

/** Switches that work from the moment they are set. */
class Faults {
  /** How long each frame takes, in milliseconds. */
  delay = { toServer: 0, toPage: 0 }
  /** How many of the next frames are lost, on connections that go on. */
  swallow = { toServer: 0, toPage: 0 }
  /** What becomes of new connections. One that hangs is never answered. */
  handshakes: 'work' | 'hang' | 'fail' = 'work'
}

/** One connection of a page, and the one that goes on with it to the server. */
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

  /** Frames keep their order, also when the delay changes, and the end comes after them. */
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
    // A broken connection closes by itself.
    from.on('error', () => {})
  }
}
