import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { reloadChats } from '../chat/reload.ts'
import { socketConnection } from '../session/socket.ts'
import { fetchServiceStatus, type StatusEntry } from '../session/status.ts'
import { withDeadline } from '../util/deadline.ts'
import { logError } from '../util/errors.ts'
import { useAuthStore } from './auth.ts'
import { useInitializationStore } from './initialization.ts'
import { useStreamingStore } from './streaming.ts'

export const MAX_RECONNECT_ATTEMPTS = 4
export const RECONNECT_ATTEMPT_TIMEOUT = 1000
export const STATUS_POLL_INTERVAL = 60_000
export const RELOAD_DELAY = 300_000
const MANUAL_RECONNECT_TIMEOUT = 2000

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
  const statusInterval = shallowRef<ReturnType<typeof setInterval> | null>(null)
  const reconnectAttempts = ref(0)
  const reconnectInterval = shallowRef<ReturnType<typeof setInterval> | null>(null)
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

  function trackConnection(): void {
    if (onOffline.value) return
    onOffline.value = () => void reconnect()
    globalThis.addEventListener?.('offline', onOffline.value)
  }

  async function reconnect(): Promise<void> {
    if (isReconnecting.value || exhaustedReconnectionAttempts.value) return
    isReconnecting.value = true
    clientDisconnected.value = true
    await runReconnectionLoop()
    isReconnecting.value = false
  }
  async function runReconnectionLoop(): Promise<void> {
    for (let attempt = 0; attempt < MAX_RECONNECT_ATTEMPTS; attempt++) if (await attemptReconnect()) return
    exhaustedReconnectionAttempts.value = true
  }
  const attemptReconnect = (): Promise<boolean> => isBackWithin(RECONNECT_ATTEMPT_TIMEOUT)

  /** Done when the socket is open and the session has been resumed. */
  const startSocket = () =>
    new Promise<void>((fulfil, fail) => {
      socketConnection.start({ onConnect: () => void onConnect(fulfil).catch(fail), onDisconnect })
    })
  const isBackWithin = (ms: number) =>
    withDeadline(startSocket, ms, { errorLocation: 'Connection/reconnect' }).then(
      () => true,
      error => {
        logError(error)
        return false
      },
    )

  function onDisconnect(): void {
    isPaused.value = true
    if (establishingNewConnection.value) return
    establishingNewConnection.value = true
    reconnect()
  }

  async function onConnect(callback?: () => void): Promise<void> {
    await useInitializationStore().initializeApp(undefined, false, true)
    clientDisconnected.value = false
    establishingNewConnection.value = false
    exhaustedReconnectionAttempts.value = false
    await onClientConnect()
    isPaused.value = false
    reloadChats().catch(logError)
    callback?.()
  }
  async function onClientConnect(): Promise<void> {
    const streaming = useStreamingStore()
    if (streaming.hasBooted) await streaming.resetTracking()
    else await useInitializationStore().initializeApp(useAuthStore().requester, false, true)
  }

  async function manualReconnect(): Promise<boolean> {
    if (globalThis.navigator?.onLine === false) return false
    try {
      ;(globalThis.document?.activeElement as HTMLElement | null)?.blur()
      establishingNewConnection.value = true
      if (!socketConnection.isConnected) return await isBackWithin(MANUAL_RECONNECT_TIMEOUT)
      await onConnect()
      return true
    } catch (error) {
      logError(error)
      return false
    }
  }

  function resetWS(): Promise<void> {
    socketConnection.stop()
    return startSocket()
  }
  async function handlePlatformFocus(): Promise<void> {
    if (!isPaused.value) return
    await resetWS()
    isPaused.value = false
  }
  const handlePlatformBlur = (): void => socketConnection.stop()
  const onVisibilityChange = () => {
    if (document.visibilityState === 'visible') handlePlatformFocus().catch(logError)
  }
  /** Called again after a failed start, it still listens once. */
  function watchPlatformVisibility(): void {
    document.addEventListener('visibilitychange', onVisibilityChange, { passive: true })
  }

  const checkVersion = (_flag: boolean) => {}
  const respondToNewVersion = () => {}

  function $reset(): void {
    if (onOffline.value) globalThis.removeEventListener?.('offline', onOffline.value)
    if (statusInterval.value) clearInterval(statusInterval.value)
    const flags = [
      clientDisconnected,
      establishingNewConnection,
      exhaustedReconnectionAttempts,
      isPaused,
      isReconnecting,
    ]
    for (const flag of [...flags, goingToReload]) flag.value = false
    for (const held of [onlineStatus, status, onOffline, statusInterval, reconnectInterval]) held.value = null
    reconnectAttempts.value = 0
  }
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
