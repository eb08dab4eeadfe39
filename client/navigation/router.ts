import type { RouteLocationRaw, Router } from 'vue-router'
import { LocatedError } from '../util/errors.ts'

let appRouter: Router | undefined

/** Sets the router for `getRouter`. Call it before the first store is used. */
export function provideRouter(built: Router) {
  appRouter = built
}

/** Returns the router, for code outside components. */
export function getRouter(): Router {
  if (!appRouter) throw new LocatedError('getRouter', 'The router has not been created yet.')
  return appRouter
}

/** Whether the page shows the given route with the given parameters. */
export function isCurrentRoute(route?: RouteLocationRaw | null): boolean {
  if (!route || typeof route === 'string' || !('name' in route) || !route.name) return false
  const { name, params } = getRouter().currentRoute.value
  return (
    name === route.name && Object.entries(route.params ?? {}).every(([key, value]) => params[key] === String(value))
  )
}
