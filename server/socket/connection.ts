import type { Duplex } from 'node:stream'
import { setImmediate as nextTurn, setTimeout as sleep } from 'node:timers/promises'
import type { WebSocket } from 'ws'
import type { Caller } from '../calls/handler.ts'

/** Who reads slower than this piles up is let go, before the server's memory is full of unread events. */
const UNREAD = 16 * 1024 * 1024

/** Whoever has this much still to take in, in bytes, waits for the next long answer. */
const ENOUGH = 1024 * 1024

/** One client's socket, with the newest boot stream that it opened. */
export class Connection {
  stream?: Caller & { transaction: number }
  /** Who made the latest call that says who asks. */
  caller?: Caller
  private lastTurn = Promise.resolve()

  constructor(
    private readonly socket: WebSocket,
    /** What the socket writes to. */
    private readonly wire: Duplex,
  ) {}

  get isOpen() {
    return this.socket.readyState === this.socket.OPEN
  }
  /** Settles when a long answer may be made: one after the other, or many at once would fill the server's memory. */
  turn() {
    this.lastTurn = this.lastTurn.then(async () => {
      await nextTurn()
      while (this.isOpen && this.socket.bufferedAmount > ENOUGH) await sleep(10)
    })
    return this.lastTurn
  }
  send(frame: Uint8Array) {
    if (!this.isOpen) return
    if (this.socket.bufferedAmount > UNREAD) return this.socket.terminate()
    // All that is sent in one turn of the event loop leaves in one write to the system.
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
