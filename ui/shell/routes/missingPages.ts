import { usePendingRoute } from '#ui/kit/navigation/usePendingRoute.ts'

/**
 * Reloads everything when code can't be loaded, since the server may have a newer version with other file names. This
 * opens the page that was being loaded. Menus and cards have to be opened again.
 */
export function reopenMissingPages() {
  const pendingRoute = usePendingRoute()
  let isAsking = false
  window.addEventListener('vite:preloadError', async () => {
    const path = pendingRoute.value?.fullPath
    // Ignore failed preloads, which the user doesn't need yet.
    if (isAsking || !(path || navigator.userActivation.isActive)) return
    isAsking = true
    // Without a server, a reload would replace this page with the browser's error page.
    const isThere = await fetch('/index.html', { method: 'HEAD' }).then(
      ({ ok }) => ok,
      () => false,
    )
    isAsking = false
    if (!isThere) return
    if (path) location.assign(path)
    else location.reload()
  })
}
