import { ref, shallowRef } from 'vue'
import * as P from '#protocol'
import { requester } from '../identity/requester.ts'
import { useAccountStore } from '../stores/account.ts'
import { logError } from '../util/errors.ts'

/** Initial interval between pings, in milliseconds. */
const FIRST_PING_TIME = 30_000
/** Minimum interval between pings, in milliseconds. */
const SHORTEST_PING_TIME = 1000

export const lastPing = ref(0)
export const pingInterval = shallowRef<ReturnType<typeof setInterval> | null>(null)
export const pingTime = ref(FIRST_PING_TIME)

/** IDs of accounts that are shown as offline after a failed ping. */
const shownOffline = new Set<number>()

/** Keeps the session alive and checks the connection, since the socket closes if there is no response. */
export async function ping() {
  const user = requester.value
  if (!user) return
  const { accountId } = user.identity
  const showOnline = (online: boolean) => useAccountStore().getProfile(accountId)?.setIsOnline(online)
  try {
    const { value: seconds } = await P.AccountPing(user)
    pingTime.value = Math.max(seconds * 1000, SHORTEST_PING_TIME)
    lastPing.value = Date.now()
    stopPinging()
    pingInterval.value = setInterval(ping, pingTime.value)
    if (shownOffline.delete(accountId.value)) showOnline(true)
  } catch (error) {
    logError(error)
    shownOffline.add(accountId.value)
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
