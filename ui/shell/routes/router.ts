import { createRouter, createWebHistory, type RouterHistory, START_LOCATION } from 'vue-router'
import { RouteModule, registerRoutes } from '#client/navigation/registry.ts'
import { accountRoutes } from './account.ts'
import { groupRoutes } from './group.ts'
import { guestRoutes } from './guest.ts'
import { miscRoutes } from './misc.ts'

const tables = [
  [RouteModule.Account, accountRoutes],
  [RouteModule.Group, groupRoutes],
  [RouteModule.Guest, guestRoutes],
  [RouteModule.Misc, miscRoutes],
] as const

/** Creates the router. Tests pass their own history. */
export function createAppRouter(history: RouterHistory = createWebHistory()) {
  const router = createRouter({
    history,
    routes: tables.flatMap(([module, routes]) => registerRoutes(module, routes).routes),
  })
  // vue-router ignores the browser's back button until the first navigation is finished, so check the location here.
  let requestedLocation = history.location
  router.beforeResolve((_, from) => {
    if (from !== START_LOCATION || history.location === requestedLocation) return
    requestedLocation = history.location
    return requestedLocation
  })
  return router
}
