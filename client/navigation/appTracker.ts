import type { RouteLocationRaw } from 'vue-router'
import { type AnyId, idValue } from '../util/ids.ts'
import { routeParamNumber } from './params.ts'
import { friendsRoute, groupChatRoute, type VisitedRoute } from './routes.ts'

/** The last visited area with its route: a group, or the pages of the profile. */
export type LastApp = { name: 'group'; id: number; route: RouteLocationRaw } | { name: 'me'; route: RouteLocationRaw }

/** Remembers which pages of one profile to reopen. */
export class AppTracker {
  lastRoutePerGroup = new Map<number, VisitedRoute>()
  currentApp: { name: 'group'; id: number } | { name: 'me' } | null = null
  visitedGroup: { groupId: number; route: VisitedRoute } | null = null
  lastMeRoute: VisitedRoute | null = null
  get lastApp(): LastApp | null {
    if (!this.currentApp) return null
    return this.currentApp.name === 'group'
      ? { ...this.currentApp, route: this.getLastRouteForGroup(this.currentApp.id) }
      : { name: 'me', route: this.getLastRouteForMe() }
  }
  get lastGroup() {
    return this.visitedGroup?.groupId ?? null
  }
  clearLastApp() {
    this.currentApp = null
  }
  getLastRouteForMe(): RouteLocationRaw {
    return this.lastMeRoute ?? friendsRoute()
  }
  getLastRouteForGroup(groupId: AnyId): RouteLocationRaw {
    return this.lastRoutePerGroup.get(idValue(groupId)) ?? groupChatRoute(groupId)
  }
  pushRoute(route: VisitedRoute) {
    const groupId = routeParamNumber(route, 'group')
    if (groupId !== null) {
      this.lastRoutePerGroup.set(groupId, route)
      this.currentApp = { name: 'group', id: groupId }
      this.visitedGroup = { groupId, route }
    } else if (route.meta.sidebarContext === 'profile') {
      this.lastMeRoute = route
      this.currentApp = { name: 'me' }
    }
  }
}
