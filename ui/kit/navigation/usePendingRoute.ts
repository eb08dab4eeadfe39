import { createSharedComposable } from '@vueuse/core'
import { onScopeDispose, shallowRef } from 'vue'
import { isNavigationFailure, NavigationFailureType, type RouteLocationNormalized, useRouter } from 'vue-router'

/** Returns the route of the pending navigation, or null if there is none. */
export const usePendingRoute = createSharedComposable(() => {
  const router = useRouter()
  const pendingRoute = shallowRef<RouteLocationNormalized | null>(null)
  function end(to: RouteLocationNormalized) {
    if (to === pendingRoute.value) pendingRoute.value = null
  }
  const stops = [
    router.beforeEach(to => {
      pendingRoute.value = to
    }),
    router.afterEach((to, _, failure) => {
      // A navigation to the current page never becomes pending itself, but it replaces the pending one.
      if (isNavigationFailure(failure, NavigationFailureType.duplicated)) pendingRoute.value = null
      else end(to)
    }),
    router.onError((_, to) => end(to)),
  ]
  onScopeDispose(() => {
    for (const stop of stops) stop()
  })
  return pendingRoute
})
