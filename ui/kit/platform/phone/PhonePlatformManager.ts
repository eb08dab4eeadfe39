import { useConnectionStore } from '#client/session/connection.ts'
import { socketConnection } from '#client/session/socket.ts'
import { logError } from '#client/util/errors.ts'
import type { AppPlugin, BadgesPlugin } from './plugins.ts'

/** Delay before the socket of an app in the background is stopped, in milliseconds. */
export const BACKGROUND_GRACE = 10_000

/** Stops the socket while the app is in the background. */
export class PhonePlatformManager {
  private pendingStop: ReturnType<typeof setTimeout> | undefined
  constructor(
    app: AppPlugin,
    private readonly badges?: BadgesPlugin,
  ) {
    app.onStateChange(({ isActive }) => (isActive ? this.enter() : this.leave())).catch(logError)
  }
  private enter() {
    clearTimeout(this.pendingStop)
    const connection = useConnectionStore()
    // A stopped socket only restarts while the store is still paused.
    if (socketConnection.isConnected) connection.isPaused = false
    this.badges?.clear().catch(logError)
    connection.handlePlatformFocus().catch(logError)
  }
  private leave() {
    useConnectionStore().isPaused = true
    clearTimeout(this.pendingStop)
    this.pendingStop = setTimeout(() => socketConnection.stop(), BACKGROUND_GRACE)
  }
}
