import type { RouteLocationRaw } from 'vue-router'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import type { Visit } from './routes.ts'

/** Where the user was last: in a group, or in the profile's own pages. */
export type LastApp = { name: 'group'; id: number; route: RouteLocationRaw } | { name: 'me'; route: RouteLocationRaw }

/** Remembers for one profile which pages to reopen. */
export class AppTracker {
  lastRoutePerGroup = new Map<number, Visit>()
  currentApp: { name: 'group'; id: number } | { name: 'me' } | null = null
  visitedGroup: { groupId: number; route: Visit } | null = null
  lastMeRoute: Visit | null = null
  get lastApp(): LastApp | null {
    return unbuilt()
  }
  get lastGroup() {
    return this.visitedGroup?.groupId ?? null
  }
  clearLastApp() {
    this.currentApp = null
  }
  getLastRouteForMe(): RouteLocationRaw {
    return unbuilt()
  }
  getLastRouteForGroup(_groupId: AnyId): RouteLocationRaw {
    return unbuilt()
  }
  pushRoute(_route: Visit): void {
    unbuilt()
  }
}
