import { computed } from 'vue'
import { type RouteLocationRaw, useRoute, useRouter } from 'vue-router'
import { useAccountStore } from '#client/stores/account.ts'
import { usePendingRoute } from './usePendingRoute.ts'

/** Provides the current route, the route of the back button (null without one), and functions for navigation. */
export function useNavigation() {
  const [route, router, pendingRoute] = [useRoute(), useRouter(), usePendingRoute()]
  const backRoute = computed(() => (route.name && route.meta.backRoute?.(route)) || null)
  /** Returns a function for use after async work: whether the user is still on this page with the same account. */
  function rememberPage() {
    const accounts = useAccountStore()
    const [path, accountId] = [route.path, accounts.activeAccountId]
    // During a pending navigation, the user has already left this page.
    return () => (pendingRoute.value ?? route).path === path && accounts.activeAccountId === accountId
  }
  return { route, backRoute, rememberPage, navigateTo: (to: RouteLocationRaw) => router.push(to) }
}
