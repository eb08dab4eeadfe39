import { defineStore } from 'pinia'
import { boot } from '../session/boot.ts'
import { lastPing, ping, pingInterval, pingTime, resetHeartbeat } from '../session/heartbeat.ts'
import { hasBooted } from '../session/phase.ts'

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
