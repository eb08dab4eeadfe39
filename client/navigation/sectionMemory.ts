import { shallowReactive } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { routeRegistry } from './registry.ts'
import { HOME_ROUTE_NAME, type VisitedRoute } from './routes.ts'

const DEFAULT_ROUTES: Record<string, string> = {
  group: 'group:groups',
  profile: HOME_ROUTE_NAME,
  none: HOME_ROUTE_NAME,
  creator: 'creator:home',
  plays: 'plays:home',
}

/** Remembers the last page that a profile has opened in each section of the sidebar. */
export class SectionRouteMemory {
  profileId: number
  lastRoutePerSection = shallowReactive(new Map<string, VisitedRoute>())
  constructor(profileId: number) {
    this.profileId = profileId
  }
  static getDefaultRoute(section: string): RouteLocationRaw | undefined {
    const name = DEFAULT_ROUTES[section]
    return name ? { name } : undefined
  }
  getLastRouteFor(section: string): RouteLocationRaw | undefined {
    return this.lastRoutePerSection.get(section) ?? SectionRouteMemory.getDefaultRoute(section)
  }
  pushRoute(route: VisitedRoute) {
    const section = routeRegistry.getRouteMeta(route)?.sidebarContext
    if (section) this.lastRoutePerSection.set(section, route)
  }
}
