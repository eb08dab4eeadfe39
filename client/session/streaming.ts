import { defineStore } from 'pinia'
import { requester } from '../identity/requester.ts'
import { logError } from '../util/errors.ts'
import { boot } from './boot.ts'
import { lastPing, ping, pingInterval, pingTime, resetHeartbeat } from './heartbeat.ts'
import { hasBooted } from './phase.ts'
import { reconnect } from './reconnection.ts'

/** Reloads all data of the user, and reconnects if that fails. */
async function resetTracking(): Promise<void> {
  const user = requester.value
  if (!user) return
  try {
    await ping()
    await boot(user)
  } catch (error) {
    logError(error)
    await reconnect().catch(logError)
  }
}

/** The boot stream, and the pings that keep the session alive. */
export const useStreamingStore = defineStore('streaming', () => ({
  hasBooted,
  lastPing,
  pingInterval,
  pingTime,
  boot,
  resetTracking,
  ping,
  $reset: resetHeartbeat,
}))
