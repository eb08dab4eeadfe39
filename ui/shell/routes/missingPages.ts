import type { Router } from 'vue-router'

/**
 * Loads everything anew at the address of a page whose code can't be loaded: the server may have a newer version, whose
 * files have other names.
 */
export function reopenMissingPages(router: Router) {
  let failure: unknown
  window.addEventListener('vite:preloadError', ({ payload }) => {
    failure = payload
  })
  router.onError(async (error, { fullPath }) => {
    if (error !== failure) return
    // Without a server, the browser would put a page of its own in the place of this one.
    const isThere = await fetch(fullPath, { method: 'HEAD' }).then(
      ({ ok }) => ok,
      () => false,
    )
    if (isThere) location.assign(fullPath)
  })
}
