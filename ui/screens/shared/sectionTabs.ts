import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { type RouteParamsRawGeneric, useRoute } from 'vue-router'
import type { Tab, TabBarConfig, TabControl } from '#ui/kit/tabs/tab.ts'

type TabOptions = Partial<Omit<Tab, 'name' | 'route'>> & { params?: RouteParamsRawGeneric }

/** The tab that names its page: raised, with an icon. */
export const pageTab = (icon: string, name: string, routeName: string, options: TabOptions = {}): Tab => ({
  ...tab(name, routeName, options),
  type: 'icon',
  icon,
  prominent: true,
})
export const tab = (name: string, routeName: string, { params, ...options }: TabOptions = {}): Tab => ({
  type: 'standard',
  name,
  route: params ? { name: routeName, params } : { name: routeName },
  ...options,
})

/** The tabs of some pages of a section; without names, those of all its other pages. */
export interface PageTabs {
  on?: string[]
  tabs: Tab[]
  controls?: TabControl[]
}

export const tabsFor = (table: PageTabs[], routeName: unknown): TabBarConfig => {
  const found = table.find(({ on }) => !on || on.includes(String(routeName)))
  return { tabs: found?.tabs ?? [], controls: found?.controls ?? [] }
}

/** The tabs of the page that is open, out of the table of its section. */
export function useSectionTabs(table: MaybeRefOrGetter<PageTabs[]>) {
  const route = useRoute()
  return computed(() => tabsFor(toValue(table), route.name))
}
