import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import * as P from '#protocol'
import { routeBootEvent } from '../session/bootEvents.ts'
import { withDeadline } from '../util/deadline.ts'
import { logError } from '../util/errors.ts'
import { useAccountStore } from './account.ts'
import { useAuthStore } from './auth.ts'
import { useConnectionStore } from './connection.ts'

const BOOT_TIMEOUT = 5000
/** Boots that are asked for within this time are one. */
const BOOT_DELAY = 20
const FIRST_PING_TIME = 30_000
const SHORTEST_PING_TIME = 1000

/** The boot stream, and the heartbeat: pings that keep the session alive. */
export const useStreamingStore = defineStore('streaming', () => {
  const hasBooted = ref(false)
  const lastPing = ref(0)
  const pingInterval = shallowRef<ReturnType<typeof setInterval> | null>(null)
  const pingTime = ref(FIRST_PING_TIME)

  let waiting: { timer: ReturnType<typeof setTimeout>; settle: (() => void)[] } | null = null
  /** Boots whose baseline has not come yet, oldest first. */
  const unfinished = new Set<() => void>()

  /** Done when everything about the signed-in user has arrived. */
  function boot(requester: P.Auth.Requester): Promise<void> {
    return new Promise((fulfil, fail) => {
      const replaced = waiting?.settle ?? []
      clearTimeout(waiting?.timer)
      const timer = setTimeout(() => {
        waiting = null
        withDeadline(() => openStream(requester), BOOT_TIMEOUT, {
          errorLocation: 'Streaming/boot',
          errorMessage: 'Boot took too long to respond.',
        })
          // Who was replaced ends with the boot that came instead, and leaves its failure to whoever asked for it.
          .finally(() => {
            for (const settle of replaced) settle()
          })
          .then(fulfil, fail)
      }, BOOT_DELAY)
      waiting = { timer, settle: [...replaced, fulfil] }
    })
  }

  function openStream(requester: P.Auth.Requester) {
    return new Promise<void>((fulfil, fail) => {
      unfinished.add(fulfil)
      P.AggregateBoot(requester, result => {
        if (result.type === P.CallResultKind.Error) return fail(result.error)
        routeBootEvent(result.output, requester)
        if (result.output.IsOfKind('Baseline')) sessionIsBack(fulfil)
      })
    })
  }

  /** A baseline also ends the boots before its own: their streams may have gone with an older socket. */
  function sessionIsBack(own: () => void) {
    hasBooted.value = true
    const connection = useConnectionStore()
    connection.clientDisconnected = false
    connection.exhaustedReconnectionAttempts = false
    if (!unfinished.has(own)) return
    for (const settle of unfinished) {
      unfinished.delete(settle)
      settle()
      if (settle === own) break
    }
  }

  async function resetTracking() {
    const { requester } = useAuthStore()
    if (!requester) return
    try {
      await ping()
      await boot(requester)
    } catch (error) {
      logError(error)
      useConnectionStore().reconnect().catch(logError)
    }
  }

  /** Accounts that a failed ping has shown as offline. */
  const unheard = new Set<number>()
  async function ping() {
    const { requester } = useAuthStore()
    if (!requester) return
    const { accountId } = requester.identity
    const showOnline = (online: boolean) => useAccountStore().getProfile(accountId)?.setIsOnline(online)
    try {
      const { value: seconds } = await P.AccountPing(requester)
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

  function $reset() {
    stopPinging()
    lastPing.value = 0
    pingTime.value = FIRST_PING_TIME
  }
  return { hasBooted, lastPing, pingInterval, pingTime, boot, resetTracking, ping, $reset }
})
