import { defineStore } from 'pinia'
import { boot } from './boot.ts'
import { lastPing, ping, pingInterval, pingTime, resetHeartbeat } from './heartbeat.ts'
import { hasBooted } from './phase.ts'

/** The boot stream, and the pings that keep the session alive. */
export const useStreamingStore = defineStore('streaming', () => ({
  hasBooted,
  lastPing,
  pingInterval,
  pingTime,
  boot,
  ping,
  $reset: resetHeartbeat,
}))
