import { type MaybeRef, unref } from 'vue'
import type { Visit } from './routes.ts'

/** A parameter of a route as a number; null when it is none. */
export function routeParamNumber(route: MaybeRef<Pick<Visit, 'params'> | null | undefined>, name: string) {
  const text = unref(route)?.params[name]
  const number = typeof text === 'string' && text ? Number(text) : Number.NaN
  return Number.isNaN(number) ? null : number
}
