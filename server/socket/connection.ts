import type { Duplex } from 'node:stream'
import { setImmediate as nextTurn, setTimeout as sleep } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import type { Caller } from '../calls/handler.ts'

/**
 * Maximum amount of unsent data, in bytes. A client that reads too slowly is disconnected, before its events fill the
 * server's memory.
 */
const MAX_UNSENT_BYTES = 16 * 1024 * 1024

/** Amount of unsent data above which a client's next long response has to wait, in bytes. */
const BACKPRESSURE_BYTES = 1024 * 1024

/** A client's socket, with the newest boot stream that the client has opened. */
export class Connection {
  stream?: Caller & { transaction: number }
  /** The caller of the latest call with credentials. */
  caller?: Caller
  private lastLongResponse = Promise.resolve()

  constructor(
    private readonly socket: WebSocket,
    /** The stream to which the socket writes. */
    private readonly wire: Duplex,
  ) {}

  get isOpen() {
    return this.socket.readyState === this.socket.OPEN
  }
  /** Waits until the next long response may be created. Creating many at once would fill the server's memory. */
  waitBeforeLongResponse() {
    this.lastLongResponse = this.lastLongResponse.then(async () => {
      await nextTurn()
      while (this.isOpen && this.socket.bufferedAmount > BACKPRESSURE_BYTES) await sleep(10)
    })
    return this.lastLongResponse
  }
  send(frame: Uint8Array) {
    if (!this.isOpen) return
    if (this.socket.bufferedAmount > MAX_UNSENT_BYTES) return this.socket.terminate()
    // Write everything that is sent in one turn of the event loop with a single system call.
    if (!this.wire.writableCorked) {
      this.wire.cork()
      process.nextTick(() => this.wire.uncork())
    }
    this.socket.send(frame)
  }
  close() {
    this.socket.close()
  }
}
