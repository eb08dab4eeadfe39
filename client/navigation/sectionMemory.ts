import type { RouteLocationRaw } from 'vue-router'
import { unbuilt } from '../unbuilt.ts'
import { HOME_ROUTE_NAME, type Visit } from './routes.ts'

const DEFAULT_ROUTES: Record<string, string> = {
  group: 'group:groups',
  profile: HOME_ROUTE_NAME,
  none: HOME_ROUTE_NAME,
  creator: 'creator:home',
  plays: 'plays:home',
}

/** Which page a profile last had open in each section of the sidebar. */
export class SectionRouteMemory {
  profileId: number
  lastRoutePerSection = new Map<string, Visit>()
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
  pushRoute: (route: Visit) => void = unbuilt
}
