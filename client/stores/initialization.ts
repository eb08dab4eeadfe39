import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { START_LOCATION } from 'vue-router'
import * as P from '#protocol'
import { getRouter } from '../navigation/router.ts'
import { releaseQueue } from '../session/afterInitialization.ts'
import { imageLoader } from '../session/images.ts'
import { retrieveStoredRequester } from '../session/requesterStorage.ts'
import { clearTraces, resetStores } from '../session/resetStores.ts'
import { UNEXPECTED_ERROR } from '../util/describeError.ts'
import { logError } from '../util/errors.ts'
import { useAuthStore } from './auth.ts'
import { useSplashscreenStore } from './splashscreen.ts'
import { useStreamingStore } from './streaming.ts'
import { resetAt } from '../session/resetStores.ts'

/** The road that every session takes: at the start, after signing in and out, and after every reconnection. */
export const useInitializationStore = defineStore('initialization', () => {
  const bootError = shallowRef<P.Error.Error | string | null>(null)
  const isInitializing = ref(true)

  /** Never fails: what went wrong stands in `bootError`. Without arguments it takes the stored requester. */
  async function initializeApp(
    requester: P.Auth.Requester | null = retrieveStoredRequester(),
    reset = true,
    force = true,
  ): Promise<void> {
    const splashscreen = useSplashscreenStore()
    try {
      splashscreen.setSplashscreenTimeout()
      imageLoader.suspendLoading(true)
      if (reset) resetStores()
      if (requester && (force || needsSession())) await resume(requester)
      bootError.value = null
    } catch (error) {
      logError(error)
      bootError.value = error instanceof P.Error.Error ? error : UNEXPECTED_ERROR
    } finally {
      imageLoader.suspendLoading(false)
      releaseQueue()
      splashscreen.hideSplashscreen()
      isInitializing.value = false
    }
  }
  function $reset() {
    bootError.value = null
    isInitializing.value = true
  }
  return { bootError, isInitializing, initializeApp, $reset }
})

resetAt('newSession', useInitializationStore)

/** Before the first page is found, it may be one that needs a session. */
function needsSession() {
  const route = getRouter().currentRoute.value
  return route === START_LOCATION || Boolean(route.meta.requiresAuth)
}

async function resume(requester: P.Auth.Requester) {
  const auth = useAuthStore()
  auth.setRequester(requester)
  try {
    await useStreamingStore().boot(requester)
  } catch (error) {
    if (!(error instanceof P.Error.Error && error.IsOfKind('Call'))) throw error
    const refused = isRefusal(error)
    if (refused) {
      auth.invalidateCredentials()
      clearTraces()
    }
    leaveSession(refused ? '/signIn' : '/retry')
  }
}

/** Whether the server doesn't know the caller, or doesn't let it in. */
export const isRefusal = (error: unknown) =>
  error instanceof P.Error.Error &&
  error.IsOfKind('Call') &&
  ['Unauthorized', 'Unauthenticated'].includes(error.value.status?.is ?? '')

function leaveSession(path: string) {
  const router = getRouter()
  router
    .isReady()
    .then(() => {
      if (needsSession()) return router.push(path)
    })
    .catch(logError)
}
