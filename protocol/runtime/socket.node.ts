import { WebSocket } from 'ws'

/** Node 20 has no socket client of its own. As in a page, what one message leads to is done before the next one comes. */
export class LibrarySocket extends WebSocket {
  constructor(address: string | URL) {
    super(address, { allowSynchronousEvents: false })
  }
}
