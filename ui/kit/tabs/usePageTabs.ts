import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { useRoute } from 'vue-router'
import { routeRegistry } from '#client/navigation/registry.ts'
import type { VisitedRoute } from '#client/navigation/routes.ts'
import { t } from '../i18n/i18n.ts'
import type { Tab } from './tab.ts'

/** Additional properties of tabs, keyed by route name. */
export type TabDetails = Record<string, Partial<Tab>>

/** Returns the pages that have tabs: those of the same section, or only the page itself if it has a back button. */
function pagesWithTabs({ matched, meta }: VisitedRoute) {
  const section = matched.at(-2)
  if (!section || meta.backRoute) return matched.slice(-1)
  return section.children.filter(page => !page.meta?.backRoute)
}

/** Returns the tabs of a page. Their names, icons and order come from the routes. Redirects have disabled tabs. */
export const tabsOf = (page: VisitedRoute, details: TabDetails = {}): Tab[] =>
  pagesWithTabs(page).map(({ name, redirect }, index) => ({
    name: routeRegistry.getName({ name }, t),
    route: { name, params: page.params },
    disabled: Boolean(redirect),
    ...(index ? { type: 'standard' } : { type: 'icon', icon: routeRegistry.getIcon({ name }), prominent: true }),
    ...details[String(name)],
  }))

/** Returns the tabs of the current page. A page keeps its own tabs while it slides out. */
export function usePageTabs(details?: MaybeRefOrGetter<TabDetails>) {
  const route = useRoute()
  const [section] = route.matched
  return computed<Tab[]>(shown => (shown && route.matched[0] !== section ? shown : tabsOf(route, toValue(details))))
}
