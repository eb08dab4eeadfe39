import { RequesterStorage } from '#client/session/requesterStorage.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useConnectionStore } from '#client/stores/connection.ts'
import { useInitializationStore } from '#client/stores/initialization.ts'
import { useSoundStore } from '#client/stores/sound.ts'
import { logError } from '#client/util/errors.ts'
import { useAppLayoutStore } from '#ui/kit/base/appLayout.ts'

/** Opens the socket and resumes the last session. It can be called again after a failure. */
export async function startApplication() {
  const connection = useConnectionStore()
  try {
    connection.initialize()
    useSoundStore().initialize()
    connection.watchPlatformVisibility()
    useAppLayoutStore().initialize()
    await new Promise(resolve => setTimeout(resolve))
    socketConnection.start({ onConnect() {}, onDisconnect: () => void connection.reconnect().catch(logError) })
    await useInitializationStore().initializeApp(RequesterStorage.retrieveStoredRequester(), true, false)
  } catch (error) {
    console.error(error)
    throw error
  }
}
