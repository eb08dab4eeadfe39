import { type RouterPlugin, RouterPlugins } from '../navigation/plugins.ts'
import type { VisitedRoute } from '../navigation/routes.ts'
import { LAST_ROUTE_KEY } from '../navigation/routes.ts'
import { afterInitialization } from '../stores/afterInitialization.ts'
import { useDockStore } from '../stores/dock.ts'
import { useRouteStore } from '../stores/route.ts'
import { pageStorage } from '../util/stored.ts'
import { RedirectionPlugin } from './redirection.ts'

/** Creates a plugin that runs `listener` for the initial route and after every navigation. */
const createRouteListener = (name: string, listener: (route: VisitedRoute) => void): RouterPlugin => ({
  name,
  onAfterRouting: listener,
  onInitialization: listener,
})

/** Passes each visited route to the dock. */
export const AppTrackingRouterPlugin = createRouteListener('AppTrackingRouterPlugin', route =>
  useDockStore().pushRoute(route),
)

/** Stores the last route for the next start, and updates the route store. */
export const LogRoutePlugin = createRouteListener('LogRoutePlugin', route => {
  if (route.meta.requiresAuth) pageStorage.set(LAST_ROUTE_KEY, route.path)
  useRouteStore().setRoute(route)
})

/** Registers the plugins in this order, after the first initialization. */
export const registerRouterPlugins = () =>
  afterInitialization(() => {
    for (const plugin of [RedirectionPlugin, AppTrackingRouterPlugin, LogRoutePlugin])
      RouterPlugins.registerPlugin(plugin)
  })
