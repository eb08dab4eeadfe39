import { defineStore } from 'pinia'
import { ref } from 'vue'
import type * as P from '#protocol'
import { unbuilt } from '../unbuilt.ts'

/** The boot stream, and the pings that keep the session alive. */
export const useStreamingStore = defineStore('streaming', () => {
  const hasBooted = ref(false)
  const lastPing = ref(0)
  const pingInterval = ref<ReturnType<typeof setInterval> | null>(null)
  const pingTime = ref(30_000)
  /** Done when everything about the signed-in user has arrived. */
  const boot: (requester: P.Auth.Requester) => Promise<void> = unbuilt
  const resetTracking: () => Promise<void> = unbuilt
  const ping: () => Promise<void> = unbuilt
  const $reset: () => void = unbuilt
  return { hasBooted, lastPing, pingInterval, pingTime, boot, resetTracking, ping, $reset }
})
