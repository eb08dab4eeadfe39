import * as P from '#protocol'
import { addressOn, isLoopback, settings } from '../settings.ts'
import { connectionPhase } from './phase.ts'

/** A page that comes from this machine speaks to the product's host, any other to the one it came from. */
const serverHost = (pageHost = globalThis.location?.hostname ?? '') =>
  !pageHost || isLoopback(pageHost) ? settings.webHost : pageHost
export const socketUrl = (pageHost?: string) => addressOn(serverHost(pageHost), '/torvel', 'ws')
/** Whether the server can be reached without a network: it runs on this machine. */
export const isServerHere = () => isLoopback(serverHost())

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
