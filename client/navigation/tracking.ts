import { unbuilt } from '../unbuilt.ts'
import type { RouterPlugin } from './plugins.ts'

/** Tells the dock every page that was reached. */
export const AppTrackingRouterPlugin: RouterPlugin = {
  name: 'AppTrackingRouterPlugin',
  onAfterRouting: unbuilt,
  onInitialization: unbuilt,
}

/** Remembers the last page for the next start, and tells the route store. */
export const LogRoutePlugin: RouterPlugin = {
  name: 'LogRoutePlugin',
  onAfterRouting: unbuilt,
  onInitialization: unbuilt,
}

/** All three of them, in their order, once the first initialization has ended. */
export const registerRouterPlugins: () => Promise<void> = unbuilt
