import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { WebSocketServer } from 'ws'
import { PING_SECONDS } from './calls/signIn.ts'
import { openData } from './data/data.ts'
import { checkFolderIsFree } from './data/folderInUse.ts'
import { upgrade } from './data/upgrade.ts'
import { httpHandler } from './http/handler.ts'
import { isLocalRequest } from './http/localRequest.ts'
import { Connection } from './socket/connection.ts'
import { handleFrame, endStream, type Parts } from './socket/dispatch.ts'
import type { Faults } from './socket/faults.ts'
import { Presence } from './socket/presence.ts'
import { Streams } from './socket/streams.ts'

/**
 * Maximum size of a frame, in bytes. A longer one closes the connection. Pictures aren't sent in frames, and everything
 * else is short.
 */
const MAX_FRAME_BYTES = 4 * 1024 * 1024
/** Compresses only long frames, such as the baseline of a large account, which shrinks to a seventh. */
const COMPRESSION = {
  threshold: 100_000,
  zlibDeflateOptions: { level: 1 },
  serverNoContextTakeover: true,
  clientNoContextTakeover: true,
}

export interface ServerOptions {
  /** With 0, the system chooses a free port. */
  port: number
  /** The folder of the store. */
  data: string
  /** Whether a new store starts without the seeded accounts. */
  empty?: boolean
  faults?: Faults
  /** The folder of the built page. */
  page?: string
  /** Time after its last call until a client's accounts go offline, in milliseconds. */
  presenceTimeout?: number
  log?(line: string): void
}
export type RunningServer = Awaited<ReturnType<typeof startServer>>

/**
 * Starts the local server on the loopback address. Several servers can run in one process, each with its own folder.
 * Throws `FolderInUse` if another server uses the folder.
 */
export async function startServer(options: ServerOptions) {
  const { faults = {}, presenceTimeout = 2 * PING_SECONDS * 1000, log = () => {} } = options
  const data = openData(options.data)
  const streams = new Streams(data)
  const presence = new Presence(data, streams, presenceTimeout)
  const parts: Parts = { data, streams, presence, faults, log }

  const http = createServer(httpHandler(data, options))
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: MAX_FRAME_BYTES,
    perMessageDeflate: COMPRESSION,
  })
  http.on('upgrade', (request, socket, head) => {
    const isWanted = /^\/torvel(\?|$)/.test(request.url ?? '') && isLocalRequest(request)
    if (faults.refuseConnections || !isWanted) return socket.destroy()
    sockets.handleUpgrade(request, socket, head, client => {
      const connection = new Connection(client, socket)
      client.on('message', (bytes: Buffer, isBinary) => {
        if (isBinary) handleFrame(parts, connection, new Uint8Array(bytes)).catch(error => console.error(error))
      })
      client.on('close', () => endStream(parts, connection))
      // After an invalid frame, the socket closes by itself.
      client.on('error', () => {})
    })
  })
  const dropConnections = () => {
    for (const client of sockets.clients) client.terminate()
  }
  async function close() {
    presence.stop()
    dropConnections()
    http.closeAllConnections()
    await new Promise(closed => http.close(closed))
    await data.close()
  }

  try {
    const claimFolder = await checkFolderIsFree(data)
    upgrade(data)
    if (!options.empty && data.emails.lastKey() === undefined) {
      const { seed } = await import('./seed/seed.ts')
      data.transaction(() => seed(data))
    }
    await new Promise<void>((listening, failed) => {
      http.once('error', failed)
      http.listen(options.port, '127.0.0.1', listening)
    })
    const { port } = http.address() as AddressInfo
    const address = `http://127.0.0.1:${port}`
    claimFolder(address)
    return {
      port,
      address,
      data,
      faults,
      /** Disconnects all sockets, as if the network had failed. */
      dropConnections,
      close,
    }
  } catch (error) {
    await close()
    throw error
  }
}
