import type { WebSocket } from 'ws'
import type { Caller } from '../calls/handler.ts'

/** Who reads slower than this piles up is let go, before the server's memory is full of unread events. */
const UNREAD = 16 * 1024 * 1024

/** One client's socket, with the newest boot stream that it opened. */
export class Connection {
  stream?: Caller & { transaction: number }

  constructor(private readonly socket: WebSocket) {}

  send(frame: Uint8Array) {
    if (this.socket.readyState !== this.socket.OPEN) return
    if (this.socket.bufferedAmount > UNREAD) this.socket.terminate()
    else this.socket.send(frame)
  }
  close() {
    this.socket.close()
  }
}
