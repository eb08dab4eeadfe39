import { computed, ref, shallowRef } from 'vue'
import type * as P from '#protocol'
import { settleSessionWaiters } from '../requests/retry.ts'

/** State of the session and its connection. While it is `paused`, the page ignores lost connections. */
export type Phase = 'starting' | 'online' | 'reconnecting' | 'retryingInBackground' | 'paused'

/** Whether the page is still covered: on startup, and while the user signs in or out. */
export const isStarting = ref(true)
export const connectionPhase = ref<Exclude<Phase, 'starting'>>('online')
export const phase = computed<Phase>(() => (isStarting.value ? 'starting' : connectionPhase.value))

/** Whether a session has ever started on this page. If so, a restart after a failure keeps the page's state. */
export const hasBooted = ref(false)
/** The error that kept the last session from starting. */
export const bootError = shallowRef<P.Error.Error | string | null>(null)

/** Whether the server has rejected the stored session. The sign-in form shows this until the user leaves it. */
export const invalidatedDeviceToken = ref(false)

export function onSessionRestored() {
  bootError.value = null
  if (connectionPhase.value !== 'paused') connectionPhase.value = 'online'
  settleSessionWaiters(true)
}
