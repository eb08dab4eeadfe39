import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'
import { getBaseRouteTarget, locationOf } from '../navigation/initialRoute.ts'
import type { RouterPlugin } from '../navigation/plugins.ts'
import { BASE_ROUTE_NAME, HOME_ROUTE_NAME, SIGN_IN_ROUTE_NAME, type VisitedRoute } from '../navigation/routes.ts'
import { afterInitialization } from '../stores/afterInitialization.ts'
import { useFeaturesStore } from '../stores/features.ts'
import type { AnyId } from '../util/ids.ts'
import { useAuthStore } from './auth.ts'

/** Redirects users from pages that they may not see. */
export const RedirectionPlugin: RouterPlugin = {
  name: 'RedirectionPlugin',
  async onBeforeRouting(to, from) {
    if (!to.name) return locationOf(getBaseRouteTarget())
    const toSignIn = await checkSession(to)
    return (await checkFeatures(to, from)) ?? toSignIn
  },
}

async function checkSession({ meta }: RouteLocationNormalized): Promise<RouteLocationRaw | undefined> {
  if (!meta.requiresAuth) return
  const { requester } = await afterInitialization(useAuthStore)
  if (!requester) return { name: SIGN_IN_ROUTE_NAME }
}

async function checkFeatures(
  { meta }: RouteLocationNormalized,
  from: VisitedRoute,
): Promise<RouteLocationRaw | undefined> {
  for (const id of meta.requiresFeatures ?? []) if (!(await isFeatureEnabled(id))) return placeToStay(from)
}

/** Returns the page to stay on. Never the base page, which would redirect to the refused page again. */
const placeToStay = (from: VisitedRoute): RouteLocationRaw =>
  from.name && from.name !== BASE_ROUTE_NAME ? from : { name: HOME_ROUTE_NAME }

/** Whether a feature is enabled. Returns false if the check fails. */
export async function isFeatureEnabled(id: AnyId): Promise<boolean> {
  try {
    return useFeaturesStore().hasFeature(id)
  } catch (error) {
    console.error(error)
    return false
  }
}
