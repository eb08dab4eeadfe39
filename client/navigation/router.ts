import type { RouteLocationRaw, Router } from 'vue-router'
import { LocatedError } from '../util/errors.ts'

let appRouter: Router | undefined

/** Whoever builds the router hands it over, before the first store is used. */
export function provideRouter(built: Router) {
  appRouter = built
}

/** The router, for what runs outside components. */
export function getRouter(): Router {
  if (!appRouter) throw new LocatedError('getRouter', 'There is no router yet.')
  return appRouter
}

/** Whether the page shows this route, with these parameters. */
export function isCurrentRoute(route?: RouteLocationRaw | null): boolean {
  if (!route || typeof route === 'string' || !('name' in route) || !route.name) return false
  const { name, params } = getRouter().currentRoute.value
  return (
    name === route.name && Object.entries(route.params ?? {}).every(([key, value]) => params[key] === String(value))
  )
}
