/** A WebSocket server on the loopback address that replaces the product's server in the connection tests. */
import type { AddressInfo } from 'node:net'
import { type WebSocket, WebSocketServer } from 'ws'
import type { TestProject } from 'vitest/node'
import * as P from '../index.ts'
import { calls } from '../calls/table.ts'

declare module 'vitest' {
  interface ProvidedContext {
    peer: string
  }
}

type Respond = (value: P.TorvelRuntime.Type, change?: { call?: number; id?: number }) => void

const failure = (text: string) => P.Error.Error.Message(new P.Error.Message(text))
const interval = (seconds: number) => new P.Account.Interval(seconds)
const online = P.Aggregate.BootEvent.Baseline(new P.Aggregate.Baseline())

const handlers: Record<number, (respond: Respond, socket: WebSocket) => void> = {
  [calls.AccountPing.id](respond, socket) {
    socket.send('a text means nothing here')
    respond(interval(1), { call: 7 })
    respond(interval(2), { call: P.AccountChangeAccountState.value })
    respond(interval(3), { id: 1000 })
    respond(interval(30))
    respond(interval(4))
  },
  [calls.AccountSignOut.id]: respond => respond(failure('Not signed in')),
  // The response's union has no such kind.
  [calls.AccountSignUp.id]: respond => respond(new P.TorvelRuntime.TorvelUint16(99)),
  [calls.AccountGetDevices.id]: (_, socket) => socket.terminate(),
  [calls.AggregateBoot.id](respond) {
    respond(online)
    respond(failure('Try again'))
    respond(online)
  },
}

export async function startPeer() {
  const frames: Uint8Array[] = []
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  server.on('connection', socket =>
    socket.on('message', (data: Buffer) => {
      frames.push(new Uint8Array(data))
      const { header, call } = P.readFrame(data)
      handlers[call]?.((value, change = {}) => {
        const back = new P.Header(change.id ?? header.id, P.HeaderRole.Producer, value instanceof P.Error.Error)
        socket.send(P.writeFrame(back, change.call ?? call, value))
      }, socket)
    }),
  )
  await new Promise(listening => server.once('listening', listening))
  const stop = () => {
    for (const client of server.clients) client.terminate()
    server.close()
  }
  return { url: `ws://127.0.0.1:${(server.address() as AddressInfo).port}`, frames, stop }
}

/** Starts the server for tests in a browser, which can't start it themselves. */
export default async function setup(project: TestProject) {
  const { url, stop } = await startPeer()
  project.provide('peer', url)
  return stop
}
