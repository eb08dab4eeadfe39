import type { NavigationFailure, RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import { unbuilt } from '../unbuilt.ts'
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

export class RouterPlugins {
  static plugins = new Map<string, RouterPlugin>()
  static get beforeHooks(): Hook<'onBeforeRouting'>[] {
    return unbuilt()
  }
  static get afterHooks(): Hook<'onAfterRouting'>[] {
    return unbuilt()
  }
  static get initializationHooks(): Hook<'onInitialization'>[] {
    return unbuilt()
  }
  static registerPlugin: (plugin: RouterPlugin) => void = unbuilt
  static unregisterPlugin: (name: string) => boolean = unbuilt
}
