import { type RouteLocationNormalized, type RouteLocationRaw, type Router, START_LOCATION } from 'vue-router'
import { RouterPlugins } from '#client/navigation/plugins.ts'
import { logError } from '#client/util/errors.ts'

/** Runs all hooks and returns the last redirect, if any. */
async function findRedirection(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  let redirection: RouteLocationRaw | undefined
  for (const hook of RouterPlugins.beforeHooks) redirection = (await hook(to, from)) ?? redirection
  return redirection
}

/** Connects the client's router plugins once the first page is open. */
export async function connectRouterPlugins(router: Router) {
  try {
    await router.isReady()
    router.beforeEach(findRedirection)
    for (const hook of RouterPlugins.initializationHooks) hook(router.currentRoute.value)
    router.afterEach((to, from, failure) => {
      for (const hook of RouterPlugins.afterHooks) hook(to, from, failure || undefined)
    })
  } catch (error) {
    logError(error)
  }
}

/** Runs the hooks for the first page, which was opened before the plugins were connected. */
export async function runHooksForFirstPage(router: Router) {
  const redirection = await findRedirection(router.currentRoute.value, START_LOCATION)
  if (redirection) await router.replace(redirection)
}
