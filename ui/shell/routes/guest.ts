import { type RouteLocationNormalized, type RouteRecordRaw, START_LOCATION } from 'vue-router'
import { getRouter } from '#client/navigation/router.ts'
import { BASE_ROUTE_NAME, friendsRoute, HOME_ROUTE_NAME, SIGN_IN_ROUTE_NAME } from '#client/navigation/routes.ts'
import { getBaseRouteTarget } from '#client/navigation/start.ts'
import { afterInitialization } from '#client/session/afterInitialization.ts'
import { retrieveStoredRequester } from '#client/session/requesterStorage.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { logError } from '#client/util/errors.ts'
import { GUEST_ROUTE_META } from './meta.ts'
import { pages } from './pages.ts'

let baseRedirectDone = false

/** The first visit reopens the last page of the session before; later ones begin anew. */
function redirectFromBase() {
  const target = getBaseRouteTarget()
  if (target.type === 'path' && (target.path === '/' || baseRedirectDone))
    return { name: retrieveStoredRequester() ? HOME_ROUTE_NAME : SIGN_IN_ROUTE_NAME }
  baseRedirectDone = true
  return target.type === 'path' ? { path: target.path } : { name: target.name }
}

/** Somebody who is signed in has opened an invitation: it leads to the friends then. */
function leaveWithAccount({ query }: RouteLocationNormalized, from: RouteLocationNormalized) {
  const target = () => (query.token && useAccountStore().activeProfile ? friendsRoute() : undefined)
  if (from !== START_LOCATION) return afterInitialization(target)
  // The page starts with this address, and nothing is initialized before it is open.
  afterInitialization(async () => {
    const found = target()
    if (found) await getRouter().replace(found)
  }).catch(logError)
}

const page = (name: string, component: RouteRecordRaw['component']): RouteRecordRaw =>
  ({ name: `guest:${name}`, path: `/${name}`, component, meta: GUEST_ROUTE_META }) as RouteRecordRaw

export const guestRoutes: RouteRecordRaw[] = [
  { name: BASE_ROUTE_NAME, path: '/', redirect: redirectFromBase },
  {
    name: 'guest',
    path: '/guest',
    component: pages.AuthenticationWrapper,
    meta: GUEST_ROUTE_META,
    children: [
      page('activate', pages.Activate),
      page('confirmDeletion', pages.ConfirmAccountDeletionView),
      page('mustActivate', pages.MustActivate),
      page('oneTimeCode', pages.GuestOneTimeCode),
      page('resendActivation', pages.ResendActivation),
      page('retry', pages.GuestRetry),
      page('signIn', pages.SignInForm),
      {
        ...page('signUp', pages.SignUpForm),
        beforeEnter: leaveWithAccount,
      } as RouteRecordRaw,
    ],
  },
]
