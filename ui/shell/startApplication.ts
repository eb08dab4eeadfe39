import * as P from '#protocol'
import { hasBooted } from '#client/session/phase.ts'
import { retrieveStoredRequester } from '#client/identity/requesterStorage.ts'
import { initializeApp } from '#client/session/session.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useConnectionStore } from '#client/session/connection.ts'
import { useSoundStore } from '#client/stores/sound.ts'
import { logError } from '#client/util/errors.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'

/** Time after which an unfinished first handshake is restarted, in milliseconds. */
const HANDSHAKE_TIMEOUT = 3000
/** Restarts the first handshake if it hangs, which nothing else detects. */
const restartHungHandshake = () => {
  if (P.isConnecting()) useConnectionStore().reconnect().catch(logError)
}

/** Opens the socket and restores the last session. Can be called again after a failure without losing any state. */
export async function startApplication() {
  const connection = useConnectionStore()
  try {
    connection.initialize()
    useSoundStore().initialize()
    connection.watchPlatformVisibility()
    useAppLayoutStore().initialize()
    await new Promise(resolve => setTimeout(resolve))
    socketConnection.start({ onConnect() {}, onDisconnect: () => void connection.reconnect().catch(logError) })
    setTimeout(restartHungHandshake, HANDSHAKE_TIMEOUT)
    await initializeApp(retrieveStoredRequester(), !hasBooted.value, false)
  } catch (error) {
    console.error(error)
    throw error
  }
}
