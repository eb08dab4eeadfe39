import { computed } from 'vue'
import { type RouteLocationRaw, useRoute, useRouter } from 'vue-router'

/** Where the page is, where its back control leads (null: nowhere), and the way to other pages. */
export function useNavigation() {
  const [route, router] = [useRoute(), useRouter()]
  const backRoute = computed(() => (route.name && route.meta.backRoute?.(route)) || null)
  return { route, backRoute, navigateTo: (to: RouteLocationRaw) => router.push(to) }
}
