import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'

/** Where a stored path is kept: that of the last page that needed a session. */
export const LAST_ROUTE_KEY = 'mirevo_last_route'

export type RouteTarget = { type: 'name'; name: string } | { type: 'path'; path: string }

/** What opens at the page's own address. Never fails. */
export const getBaseRouteTarget: () => RouteTarget = unbuilt

export const isFeatureEnabled: (id: AnyId) => Promise<boolean> = unbuilt
