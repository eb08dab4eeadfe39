import { type RouterPlugin, RouterPlugins } from '../navigation/plugins.ts'
import type { Visit } from '../navigation/routes.ts'
import { LAST_ROUTE_KEY } from '../navigation/routes.ts'
import { afterInitialization } from '../stores/afterInitialization.ts'
import { useDockStore } from '../stores/dock.ts'
import { useRouteStore } from '../stores/route.ts'
import { pageStorage } from '../util/stored.ts'
import { RedirectionPlugin } from './redirection.ts'

/** Hears every page that is reached, and the one that was open when it began. */
const follower = (name: string, follow: (route: Visit) => void): RouterPlugin => ({
  name,
  onAfterRouting: follow,
  onInitialization: follow,
})

/** Tells the dock. */
export const AppTrackingRouterPlugin = follower('AppTrackingRouterPlugin', route => useDockStore().pushRoute(route))

/** Remembers the last page for the next start, and tells the route store. */
export const LogRoutePlugin = follower('LogRoutePlugin', route => {
  if (route.meta.requiresAuth) pageStorage.set(LAST_ROUTE_KEY, route.path)
  useRouteStore().setRoute(route)
})

/** All three of them, in their order, once the first initialization has ended. */
export const registerRouterPlugins = () =>
  afterInitialization(() => {
    for (const plugin of [RedirectionPlugin, AppTrackingRouterPlugin, LogRoutePlugin])
      RouterPlugins.registerPlugin(plugin)
  })
