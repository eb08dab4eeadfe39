import { START_LOCATION } from 'vue-router'
import * as P from '#protocol'
import { requester, setRequester } from '../identity/requester.ts'
import { retrieveStoredRequester } from '../identity/requesterStorage.ts'
import { getRouter } from '../navigation/router.ts'
import { imageLoader } from '../requests/imageLoader.ts'
import { releaseQueue } from '../stores/afterInitialization.ts'
import { resetAfterSignOut, resetStores } from '../stores/resetStores.ts'
import { useSplashscreenStore } from '../stores/splashscreen.ts'
import { UNEXPECTED_ERROR } from '../util/describeError.ts'
import { logError } from '../util/errors.ts'
import { boot } from './boot.ts'
import { bootError, invalidatedDeviceToken, isStarting } from './phase.ts'

/** Starts a session, then uncovers the page. */
export async function initializeApp(...given: Parameters<typeof beginSession>): Promise<void> {
  await beginSession(...given)
  isStarting.value = false
}

/**
 * Starts a session, on startup and after signing in or out. Uses the stored requester by default. Never rejects, but
 * sets `bootError`. The page stays covered until the caller has navigated to the right route.
 */
export async function beginSession(
  received: P.Auth.Requester | null = retrieveStoredRequester(),
  reset = true,
  force = true,
): Promise<void> {
  const splashscreen = useSplashscreenStore()
  try {
    splashscreen.setSplashscreenTimeout()
    if (reset) {
      resetStores()
      bootError.value = null
      isStarting.value = true
    }
    if (received && (force || needsSession())) {
      setRequester(received)
      if (!(await tryBoot(received))) leaveFor('/retry')
    }
    bootError.value = null
  } catch (error) {
    logError(error)
    bootError.value = error instanceof P.Error.Error ? error : UNEXPECTED_ERROR
  } finally {
    releaseQueue()
    splashscreen.hideSplashscreen()
  }
}

/** Resumes the page's session on a new connection. */
export async function onClientConnect(): Promise<void> {
  const user = requester.value
  if (user && !(await tryBoot(user))) throw new Error('The session was not resumed.')
}

/**
 * Signs the user in on the server. Returns false if the server can't do so now. If the server refuses the user, signs
 * out locally and opens the sign-in form.
 */
async function tryBoot(user: P.Auth.Requester): Promise<boolean> {
  imageLoader.suspendLoading(true)
  try {
    await boot(user)
  } catch (error) {
    if (!(error instanceof P.Error.Error && error.IsOfKind('Call'))) throw error
    if (!isRefusal(error)) return false
    // Ignore the refusal of an older session if the user has signed out or in again in the meantime.
    if (requester.value?.token !== user.token) return true
    setRequester(null)
    resetStores()
    resetAfterSignOut()
    invalidatedDeviceToken.value = true
    leaveFor('/signIn')
  } finally {
    imageLoader.suspendLoading(false)
  }
  return true
}

/** Whether the server rejected the user as unauthenticated or unauthorized. */
export const isRefusal = (error: unknown) =>
  error instanceof P.Error.Error &&
  error.IsOfKind('Call') &&
  ['Unauthorized', 'Unauthenticated'].includes(error.value.status?.is ?? '')

/**
 * Whether the current route needs a session. Returns true before the first navigation, since the first route may need
 * one.
 */
function needsSession() {
  const route = getRouter().currentRoute.value
  return route === START_LOCATION || Boolean(route.meta.requiresAuth)
}

function leaveFor(path: string) {
  const router = getRouter()
  router
    .isReady()
    .then(() => {
      if (needsSession()) return router.push(path)
    })
    .catch(logError)
}
