import { useAwaitedRoute } from '#ui/kit/navigation/useAwaitedRoute.ts'

/**
 * Loads everything anew where code can't be loaded: the server may have a newer version, whose files have other names.
 * A page that was being opened is then there; a menu or a card can be opened again.
 */
export function reopenMissingPages() {
  const awaited = useAwaitedRoute()
  let isAsking = false
  window.addEventListener('vite:preloadError', async () => {
    const path = awaited.value?.fullPath
    // Nobody misses yet what is fetched ahead.
    if (isAsking || !(path || navigator.userActivation.isActive)) return
    isAsking = true
    // Without a server, the browser would put a page of its own in the place of this one.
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
