import type { NavigationFailure, RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import { filterMap } from '../util/lists.ts'
import { getRouter } from './router.ts'
import type { Visit } from './routes.ts'

/** A rule about where navigation may go, or what it leaves behind. */
export interface RouterPlugin {
  name: string
  /** A route to go to instead, if any. */
  onBeforeRouting?(to: RouteLocationNormalized, from: Visit): Promise<RouteLocationRaw | undefined>
  onAfterRouting?(to: Visit, from: Visit, failure?: NavigationFailure): void
  /** Hears the route that is current when the plugin begins to take part. */
  onInitialization?(route: Visit): void
}
type Hook<K extends keyof RouterPlugin> = NonNullable<RouterPlugin[K]>

/** The router reads the hooks at every navigation, in the order in which their plugins were registered. */
export class RouterPlugins {
  static plugins = new Map<string, RouterPlugin>()
  static get beforeHooks(): Hook<'onBeforeRouting'>[] {
    return filterMap(RouterPlugins.plugins.values(), plugin => plugin.onBeforeRouting)
  }
  static get afterHooks(): Hook<'onAfterRouting'>[] {
    return filterMap(RouterPlugins.plugins.values(), plugin => plugin.onAfterRouting)
  }
  static get initializationHooks(): Hook<'onInitialization'>[] {
    return filterMap(RouterPlugins.plugins.values(), plugin => plugin.onInitialization)
  }
  static registerPlugin(plugin: RouterPlugin) {
    RouterPlugins.unregisterPlugin(plugin.name)
    RouterPlugins.plugins.set(plugin.name, plugin)
    plugin.onInitialization?.(getRouter().currentRoute.value)
  }
  static unregisterPlugin(name: string) {
    return RouterPlugins.plugins.delete(name)
  }
}
