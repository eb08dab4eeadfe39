import * as P from '#protocol'
import { isLoopback, settings, urlOnHost } from '../settings.ts'
import { connectionPhase } from './phase.ts'

/**
 * Returns the host to connect to: the configured one if the page was loaded from this machine, otherwise the page's
 * own.
 */
const serverHost = (pageHost = globalThis.location?.hostname ?? '') =>
  !pageHost || isLoopback(pageHost) ? settings.webHost : pageHost
export const socketUrl = (pageHost?: string) => urlOnHost(serverHost(pageHost), '/torvel', 'ws')
/** Whether the server runs on this machine, and so can be reached without a network. */
export const isServerLocal = () => isLoopback(serverHost())

/** The page's only socket. */
export const socketConnection = {
  get isConnected() {
    return P.isConnected()
  },
  /** Opens the socket if necessary. The callbacks always replace the previous ones. */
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
