import type { RouteLocationRaw, Router } from 'vue-router'
import { RouterPlugins } from '#client/navigation/plugins.ts'
import { logError } from '#client/util/errors.ts'

/** Lets the client's rules about navigation take part, from the first page on. */
export async function connectRouterPlugins(router: Router) {
  try {
    await router.isReady()
    router.beforeEach(async (to, from) => {
      let answer: RouteLocationRaw | undefined
      for (const hook of RouterPlugins.beforeHooks) answer = (await hook(to, from)) ?? answer
      return answer
    })
    for (const hook of RouterPlugins.initializationHooks) hook(router.currentRoute.value)
    router.afterEach((to, from, failure) => {
      for (const hook of RouterPlugins.afterHooks) hook(to, from, failure || undefined)
    })
  } catch (error) {
    logError(error)
  }
}
