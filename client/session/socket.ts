import * as P from '#protocol'
import { addressOn, isLoopback, settings } from '../settings.ts'
import { connectionPhase } from './phase.ts'

/** A page that comes from this machine speaks to the product's host, any other to the one it came from. */
export function socketUrl(pageHost = globalThis.location?.hostname ?? '') {
  const host = !pageHost || isLoopback(pageHost) ? settings.webHost : pageHost
  return addressOn(host, '/torvel', 'ws')
}

/** The page's one socket. */
export const socketConnection = {
  get isConnected() {
    return P.isConnected()
  },
  /** The callbacks replace those of the last start, also when the socket is open already. */
  start({ onConnect, onDisconnect }: { onConnect(): void; onDisconnect(): void }) {
    P.connect(socketUrl(), {
      onConnect,
      onDisconnect: () => {
        if (connectionPhase.value !== 'paused') onDisconnect()
      },
    })
  },
  stop() {
    P.close()
  },
}
