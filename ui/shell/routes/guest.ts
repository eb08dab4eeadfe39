import { type RouteLocationNormalized, type RouteRecordRaw, START_LOCATION } from 'vue-router'
import { retrieveStoredRequester } from '#client/identity/requesterStorage.ts'
import { getBaseRouteTarget } from '#client/navigation/initialRoute.ts'
import { BASE_ROUTE_NAME, friendsRoute, HOME_ROUTE_NAME, SIGN_IN_ROUTE_NAME } from '#client/navigation/routes.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { afterInitialization } from '#client/stores/afterInitialization.ts'
import type { TextKeyIn } from '#ui/kit/i18n/i18n.ts'
import { GUEST_ROUTE_META } from './meta.ts'

let baseRedirectDone = false

/** Reopens the last page on the first visit. Later visits open the home page or the sign-in page. */
function redirectFromBase() {
  const target = getBaseRouteTarget()
  if (target.type === 'path' && (target.path === '/' || baseRedirectDone))
    return { name: retrieveStoredRequester() ? HOME_ROUTE_NAME : SIGN_IN_ROUTE_NAME }
  baseRedirectDone = true
  return target.type === 'path' ? { path: target.path } : { name: target.name }
}

/** Redirects signed-in users who open an invitation to their friends. */
function redirectInvitedUser({ query }: RouteLocationNormalized, from: RouteLocationNormalized) {
  if (!query.token) return
  // The session is restored only after the first navigation, and only for a page that requires it.
  if (from === START_LOCATION) return retrieveStoredRequester() ? friendsRoute() : undefined
  return afterInitialization(() => (useAccountStore().activeProfile ? friendsRoute() : undefined))
}

/** Redirects users who are already signed in, for example after an activation, a reload or from a bookmark. */
function redirectSignedInUser(_to: RouteLocationNormalized, from: RouteLocationNormalized) {
  const known = from === START_LOCATION ? retrieveStoredRequester() : useAccountStore().activeProfile
  if (known) return { name: HOME_ROUTE_NAME }
}

const page = (name: TextKeyIn<'screenReader.guest'>, component: RouteRecordRaw['component']): RouteRecordRaw =>
  ({ name: `guest:${name}`, path: `/${name}`, component, meta: GUEST_ROUTE_META }) as RouteRecordRaw

export const guestRoutes: RouteRecordRaw[] = [
  { name: BASE_ROUTE_NAME, path: '/', redirect: redirectFromBase },
  {
    name: 'guest',
    path: '/guest',
    component: () => import('../guest/AuthenticationWrapper.vue'),
    meta: GUEST_ROUTE_META,
    children: [
      page('activate', () => import('#ui/screens/account/onboarding/Activate.vue')),
      page('confirmDeletion', () => import('#ui/screens/account/me/ConfirmAccountDeletionView.vue')),
      page('mustActivate', () => import('#ui/screens/account/onboarding/MustActivate.vue')),
      page('oneTimeCode', () => import('#ui/screens/account/onboarding/GuestOneTimeCode.vue')),
      page('resendActivation', () => import('#ui/screens/account/onboarding/ResendActivation.vue')),
      page('retry', () => import('#ui/screens/account/onboarding/GuestRetry.vue')),
      {
        ...page('signIn', () => import('#ui/screens/account/onboarding/SignInForm.vue')),
        beforeEnter: redirectSignedInUser,
      } as RouteRecordRaw,
      {
        ...page('signUp', () => import('#ui/screens/account/onboarding/SignUpForm.vue')),
        beforeEnter: redirectInvitedUser,
      } as RouteRecordRaw,
    ],
  },
]
