/**
 * Runs in the page. Handles an event after all of the page's own listeners, unless one of them has prevented the
 * default. The last target of an event is the window, or the target where the page stops the propagation.
 */
export function afterPage<T extends 'contextmenu' | 'keydown'>(type: T, act: (event: WindowEventMap[T]) => void) {
  const end = (event: Event) => {
    const isLast = event.cancelBubble || event.currentTarget === window
    if (isLast && !event.defaultPrevented) act(event as WindowEventMap[T])
  }
  const follow = (event: Event) => {
    for (const place of event.composedPath()) {
      place.removeEventListener(type, end)
      place.addEventListener(type, end, { once: true })
    }
  }
  addEventListener(type, follow, true)
}
