import { usePendingRoute } from '#ui/kit/navigation/usePendingRoute.ts'

/**
 * Reloads everything when code can't be loaded, since the server may have a newer version with other file names. This
 * opens the page that was being loaded. Menus and cards have to be opened again.
 */
export function reloadOnMissingChunk() {
  const pendingRoute = usePendingRoute()
  let isCheckingServer = false
  window.addEventListener('vite:preloadError', async () => {
    const path = pendingRoute.value?.fullPath
    // Ignore failed preloads, which the user doesn't need yet.
    if (isCheckingServer || !(path || navigator.userActivation.isActive)) return
    isCheckingServer = true
    // Without a server, a reload would replace this page with the browser's error page.
    const isServerReachable = await fetch('/index.html', { method: 'HEAD' }).then(
      ({ ok }) => ok,
      () => false,
    )
    isCheckingServer = false
    if (!isServerReachable) return
    if (path) location.assign(path)
    else location.reload()
  })
}
