import type { NavigationFailure, RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import { filterMap } from '../util/lists.ts'
import { getRouter } from './router.ts'
import type { VisitedRoute } from './routes.ts'

/** Hooks that run before and after each navigation. */
export interface RouterPlugin {
  name: string
  /** Returns a route to redirect to, if any. */
  onBeforeRouting?(to: RouteLocationNormalized, from: VisitedRoute): Promise<RouteLocationRaw | undefined>
  onAfterRouting?(to: VisitedRoute, from: VisitedRoute, failure?: NavigationFailure): void
  /** Called with the current route when the plugin is registered. */
  onInitialization?(route: VisitedRoute): void
}
type Hook<K extends keyof RouterPlugin> = NonNullable<RouterPlugin[K]>

/** The registered plugins. The router runs their hooks at every navigation, in the order of registration. */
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
