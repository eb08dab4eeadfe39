import { computed } from 'vue'
import { type RouteLocationRaw, useRoute, useRouter } from 'vue-router'
import { useAccountStore } from '#client/stores/account.ts'
import { useAwaitedRoute } from './useAwaitedRoute.ts'

/** Where the page is, where its back control leads (null: nowhere), and the way to other pages. */
export function useNavigation() {
  const [route, router, awaited] = [useRoute(), useRouter(), useAwaitedRoute()]
  const backRoute = computed(() => (route.name && route.meta.backRoute?.(route)) || null)
  /** For what takes a while: tells afterwards whether the user is still at this page, as the same profile. */
  function markPlace() {
    const accounts = useAccountStore()
    const [path, accountId] = [route.path, accounts.activeAccountId]
    // Whoever still waits for the next page has left this one.
    return () => (awaited.value ?? route).path === path && accounts.activeAccountId === accountId
  }
  return { route, backRoute, markPlace, navigateTo: (to: RouteLocationRaw) => router.push(to) }
}
