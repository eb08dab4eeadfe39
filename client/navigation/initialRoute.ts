import type { RouteLocationRaw } from 'vue-router'
import { retrieveStoredRequester } from '../identity/requesterStorage.ts'
import { pageStorage } from '../util/stored.ts'
import { HOME_ROUTE_NAME, LAST_ROUTE_KEY, SIGN_IN_ROUTE_NAME } from './routes.ts'

export type RouteTarget = { type: 'name'; name: string } | { type: 'path'; path: string }

/** Returns the start page: with a session, the last page or the home page, otherwise the sign-in page. Never throws. */
export function getBaseRouteTarget(): RouteTarget {
  try {
    if (retrieveStoredRequester()) {
      const path = pageStorage.get(LAST_ROUTE_KEY)
      return path ? { type: 'path', path } : { type: 'name', name: HOME_ROUTE_NAME }
    }
  } catch (error) {
    console.error(error)
  }
  return { type: 'name', name: SIGN_IN_ROUTE_NAME }
}

export const locationOf = (target: RouteTarget): RouteLocationRaw =>
  target.type === 'path' ? { path: target.path } : { name: target.name }
