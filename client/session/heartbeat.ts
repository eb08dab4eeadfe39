import { ref, shallowRef } from 'vue'
import * as P from '#protocol'
import { requester } from '../identity/requester.ts'
import { useAccountStore } from '../stores/account.ts'
import { logError } from '../util/errors.ts'

const FIRST_PING_TIME = 30_000
const SHORTEST_PING_TIME = 1000

export const lastPing = ref(0)
export const pingInterval = shallowRef<ReturnType<typeof setInterval> | null>(null)
export const pingTime = ref(FIRST_PING_TIME)

/** Accounts that a failed ping has shown as offline. */
const unheard = new Set<number>()

/** Keeps the session alive, and finds out whether the connection is: the socket ends when nothing comes back. */
export async function ping() {
  const asked = requester.value
  if (!asked) return
  const { accountId } = asked.identity
  const showOnline = (online: boolean) => useAccountStore().getProfile(accountId)?.setIsOnline(online)
  try {
    const { value: seconds } = await P.AccountPing(asked)
    pingTime.value = Math.max(seconds * 1000, SHORTEST_PING_TIME)
    lastPing.value = Date.now()
    stopPinging()
    pingInterval.value = setInterval(ping, pingTime.value)
    if (unheard.delete(accountId.value)) showOnline(true)
  } catch (error) {
    logError(error)
    unheard.add(accountId.value)
    showOnline(false)
  }
}

function stopPinging() {
  if (pingInterval.value) clearInterval(pingInterval.value)
  pingInterval.value = null
}

export function resetHeartbeat() {
  stopPinging()
  lastPing.value = 0
  pingTime.value = FIRST_PING_TIME
}
