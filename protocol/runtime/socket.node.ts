import { WebSocket } from 'ws'

/**
 * WebSocket for Node 20, which has none. As in a browser, microtasks of one message run before the next message event.
 */
export class LibrarySocket extends WebSocket {
  constructor(address: string | URL) {
    super(address, { allowSynchronousEvents: false })
  }
}
