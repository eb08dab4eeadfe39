import { useConnectionStore } from '#client/session/connection.ts'
import { socketConnection } from '#client/session/socket.ts'
import { logError } from '#client/util/errors.ts'
import type { AppPlugin, BadgesPlugin } from './plugins.ts'

export const BACKGROUND_GRACE = 10_000

/** Lets the socket rest while the program is in the background. */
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
    // A socket that was stopped comes back only while the store still counts as paused.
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
