import { computed, ref, shallowRef } from 'vue'
import type * as P from '#protocol'
import { tellOfSession } from '../requests/lostAnswers.ts'

/** What the page can say about its session. While it is paused, nobody reacts to a lost connection. */
export type Phase = 'starting' | 'online' | 'reconnecting' | 'gaveUp' | 'paused'

/** Nothing is to be seen yet: at the start, and while the user comes or goes. */
export const isStarting = ref(true)
export const connectionPhase = ref<Exclude<Phase, 'starting'>>('online')
export const phase = computed<Phase>(() => (isStarting.value ? 'starting' : connectionPhase.value))

/** Whether this page has ever had a session. From then on a failure takes nothing away from it. */
export const hasBooted = ref(false)
/** Why there is nothing to be seen. */
export const bootError = shallowRef<P.Error.Error | string | null>(null)

/** The server no longer knew the kept session, and the sign-in form has yet to say so. */
export const invalidatedDeviceToken = ref(false)

export function sessionIsBack() {
  bootError.value = null
  if (connectionPhase.value !== 'paused') connectionPhase.value = 'online'
  tellOfSession(true)
}
