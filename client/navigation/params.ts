import { type MaybeRef, unref } from 'vue'
import type { VisitedRoute } from './routes.ts'

/** Returns a route parameter as a number, or null if it isn't a number. */
export function routeParamNumber(route: MaybeRef<Pick<VisitedRoute, 'params'> | null | undefined>, name: string) {
  const text = unref(route)?.params[name]
  const number = typeof text === 'string' && text ? Number(text) : Number.NaN
  return Number.isNaN(number) ? null : number
}
