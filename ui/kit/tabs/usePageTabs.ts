import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { useRoute } from 'vue-router'
import { routeRegistry } from '#client/navigation/registry.ts'
import type { Visit } from '#client/navigation/routes.ts'
import { t } from '../i18n/i18n.ts'
import type { Tab } from './tab.ts'

/** What tabs show besides their pages' names and icons, by the names of the routes. */
export type TabDetails = Record<string, Partial<Tab>>

/** The pages of a section share their tabs. A page with a way back has one of its own. */
function pagesWithTabs({ matched, meta }: Visit) {
  const section = matched.at(-2)
  if (!section || meta.backRoute) return matched.slice(-1)
  return section.children.filter(page => !page.meta?.backRoute)
}

/** A page's tabs. The table of routes has their names, icons and order; an address that leads on is no page to open. */
export const tabsOf = (page: Visit, details: TabDetails = {}): Tab[] =>
  pagesWithTabs(page).map(({ name, redirect }, index) => ({
    name: routeRegistry.getName({ name }, t),
    route: { name, params: page.params },
    disabled: Boolean(redirect),
    ...(index ? { type: 'standard' } : { type: 'icon', icon: routeRegistry.getIcon({ name }), prominent: true }),
    ...details[String(name)],
  }))

/** The tabs of the open page. One that slides away keeps its own. */
export function usePageTabs(details?: MaybeRefOrGetter<TabDetails>) {
  const route = useRoute()
  const [section] = route.matched
  return computed<Tab[]>(shown => (shown && route.matched[0] !== section ? shown : tabsOf(route, toValue(details))))
}
