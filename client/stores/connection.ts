import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import type { StatusEntry } from '../session/status.ts'
import { unbuilt } from '../unbuilt.ts'

export const MAX_RECONNECT_ATTEMPTS = 4
export const RECONNECT_ATTEMPT_TIMEOUT = 1000
export const STATUS_POLL_INTERVAL = 60_000
export const RELOAD_DELAY = 300_000

/** Watches the socket and brings the session back when it was lost. */
export const useConnectionStore = defineStore('connection', () => {
  /** The socket is lost and not back yet. */
  const clientDisconnected = ref(false)
  const establishingNewConnection = ref(false)
  const exhaustedReconnectionAttempts = ref(false)
  /** While set, nobody reacts to a disconnection. */
  const isPaused = ref(false)
  const isReconnecting = ref(false)
  const goingToReload = ref(false)
  const onlineStatus = ref<StatusEntry | null>(null)
  const status = ref<StatusEntry | null>(null)
  const onOffline = ref<(() => void) | null>(null)
  const statusInterval = ref<ReturnType<typeof setInterval> | null>(null)
  const reconnectAttempts = ref(0)
  const reconnectInterval = ref<ReturnType<typeof setInterval> | null>(null)
  const banner = computed(() => onlineStatus.value ?? (status.value?.status === 'success' ? null : status.value))
  const showBanner = computed(() => banner.value !== null || goingToReload.value)

  const initialize: () => void = unbuilt
  const checkStatus: () => Promise<void> = unbuilt
  const trackConnection: () => void = unbuilt
  const reconnect: () => Promise<void> = unbuilt
  const runReconnectionLoop: () => Promise<void> = unbuilt
  const attemptReconnect: () => Promise<boolean> = unbuilt
  const onDisconnect: () => void = unbuilt
  const onConnect: (callback?: () => void) => Promise<void> = unbuilt
  const onClientConnect: () => Promise<void> = unbuilt
  const manualReconnect: () => Promise<boolean> = unbuilt
  const resetWS: () => Promise<void> = unbuilt
  const handlePlatformFocus: () => Promise<void> = unbuilt
  const handlePlatformBlur: () => void = unbuilt
  const watchPlatformVisibility: () => void = unbuilt
  const checkVersion = (_flag: boolean) => {}
  const respondToNewVersion = () => {}
  const $reset: () => void = unbuilt
  return {
    clientDisconnected,
    establishingNewConnection,
    exhaustedReconnectionAttempts,
    isPaused,
    isReconnecting,
    goingToReload,
    onlineStatus,
    status,
    onOffline,
    statusInterval,
    reconnectAttempts,
    reconnectInterval,
    banner,
    showBanner,
    initialize,
    checkStatus,
    trackConnection,
    reconnect,
    runReconnectionLoop,
    attemptReconnect,
    onDisconnect,
    onConnect,
    onClientConnect,
    manualReconnect,
    resetWS,
    handlePlatformFocus,
    handlePlatformBlur,
    watchPlatformVisibility,
    checkVersion,
    respondToNewVersion,
    $reset,
  }
})
