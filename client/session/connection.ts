import { defineStore } from 'pinia'
import { computed, ref, shallowRef, watch } from 'vue'
import { logError } from '../util/errors.ts'
import { bootError, connectionPhase, type Phase, phase } from './phase.ts'
import { checkConnection, manualReconnect, reconnect, resetWS, retryInBackground } from './reconnection.ts'
import { socketConnection } from './socket.ts'
import { fetchServiceStatus, type StatusEntry } from './status.ts'

/** Interval between checks of the service status, in milliseconds. */
export const STATUS_POLL_INTERVAL = 60_000
/** Delay before the page reloads for a new version, in milliseconds. */
export const RELOAD_DELAY = 300_000

/** State of the connection and of the service, for display. */
export const useConnectionStore = defineStore('connection', () => {
  const isOneOf = (...phases: Phase[]) => phases.includes(phase.value)
  /** Whether the connection is lost and not restored yet. */
  const clientDisconnected = computed(() => isOneOf('reconnecting', 'retryingInBackground'))
  const isReconnecting = computed(() => isOneOf('reconnecting'))
  const exhaustedReconnectionAttempts = computed(() => isOneOf('retryingInBackground'))
  /** Whether the page ignores lost connections. */
  const isPaused = computed({
    get: () => connectionPhase.value === 'paused',
    set(pause) {
      if (pause) connectionPhase.value = 'paused'
      else if (isPaused.value) connectionPhase.value = 'online'
    },
  })

  // If a session fails to start, retry in the background, as after a lost connection.
  watch(bootError, error => error === null || retryInBackground(), { flush: 'sync' })

  const goingToReload = ref(false)
  const onlineStatus = ref<StatusEntry | null>(null)
  const status = ref<StatusEntry | null>(null)
  const statusInterval = shallowRef<ReturnType<typeof setInterval> | null>(null)
  const banner = computed(() => onlineStatus.value ?? (status.value?.status === 'success' ? null : status.value))
  const showBanner = computed(() => banner.value !== null || goingToReload.value)

  function initialize(): void {
    $reset()
    checkStatus()
    trackConnection()
    statusInterval.value = setInterval(checkStatus, STATUS_POLL_INTERVAL)
  }

  async function checkStatus(): Promise<void> {
    try {
      const entry = await fetchServiceStatus()
      if (status.value?.status === 'warning' && entry.status === 'success') checkVersion(true)
      status.value = entry
    } catch (error) {
      logError(error)
    }
  }

  const handlePlatformFocus = checkConnection
  const handlePlatformBlur = (): void => socketConnection.stop()

  const onNetworkChange = () => void checkConnection().catch(logError)
  const onVisibilityChange = () => {
    if (document.visibilityState === 'visible') onNetworkChange()
  }
  /**
   * Checks the connection when the network changes. May be called again after a failed start, since the same listener
   * is never added twice.
   */
  function trackConnection(): void {
    globalThis.addEventListener?.('offline', onNetworkChange)
    const network = (globalThis.navigator as { connection?: EventTarget } | undefined)?.connection
    network?.addEventListener('change', onNetworkChange)
  }
  function watchPlatformVisibility(): void {
    document.addEventListener('visibilitychange', onVisibilityChange, { passive: true })
  }

  const checkVersion = (_flag: boolean) => {}
  const respondToNewVersion = () => {}

  function $reset(): void {
    if (statusInterval.value) clearInterval(statusInterval.value)
    connectionPhase.value = 'online'
    goingToReload.value = false
    for (const held of [onlineStatus, status, statusInterval]) held.value = null
  }
  return {
    phase,
    clientDisconnected,
    exhaustedReconnectionAttempts,
    isPaused,
    isReconnecting,
    goingToReload,
    onlineStatus,
    status,
    statusInterval,
    banner,
    showBanner,
    initialize,
    checkStatus,
    trackConnection,
    reconnect,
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
