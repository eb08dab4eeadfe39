import type { RouteLocationRaw, RouteMeta, RouteRecordRaw } from 'vue-router'
import type { Translate, VisitedRoute } from './routes.ts'

export enum RouteModule {
  Account = 0,
  Creator = 1,
  Group = 2,
  Guest = 3,
  Library = 4,
  Misc = 5,
  Play = 6,
  Store = 7,
}

type Named = string | Pick<VisitedRoute, 'name'> | Extract<RouteLocationRaw, { name?: unknown }>

/** The modules and metadata of all named routes. */
export class RouteRegistry {
  routesByModule = new Map<RouteModule, Set<string>>()
  routeRegistrations = new Map<string, RouteMeta>()
  /** Skips routes without a name, which only contain other routes. */
  register(module: RouteModule, { name, meta }: RouteRecordRaw) {
    if (typeof name !== 'string') return
    this.routesByModule.set(module, this.getRoutesForModule(module).add(name))
    if (meta) this.setRouteMeta(name, meta)
  }
  setRouteMeta(name: string, meta: RouteMeta) {
    this.routeRegistrations.set(name, meta)
  }
  getRouteMeta(route: Named): RouteMeta | null {
    const name = typeof route === 'string' ? route : route.name
    return (typeof name === 'string' && this.routeRegistrations.get(name)) || null
  }
  getName(route: Named, translate: Translate): string {
    const name = this.getRouteMeta(route)?.getName
    return typeof name === 'function' ? name(translate) : (name ?? '')
  }
  getIcon(route: Named): string {
    return this.getRouteMeta(route)?.icon ?? ''
  }
  getRouteIcon(route: Named) {
    return this.getIcon(route)
  }
  getModuleForRoute(name: string): RouteModule | null {
    for (const [module, names] of this.routesByModule) if (names.has(name)) return module
    return null
  }
  getRoutesForModule(module: RouteModule): Set<string> {
    return this.routesByModule.get(module) ?? new Set()
  }
}

export const routeRegistry = new RouteRegistry()

/** Registers routes with all their children, and returns the routes. */
export function registerRoutes(module: RouteModule, routes: RouteRecordRaw[]) {
  for (const route of routes) {
    routeRegistry.register(module, route)
    registerRoutes(module, route.children ?? [])
  }
  return { routes }
}
