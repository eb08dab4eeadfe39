import { shallowRef } from 'vue'

/** Returns the focus to its previous element when a floating element closes, unless the focus has moved since. */
export function useFocusReturn() {
  const previousFocus = shallowRef<Element | null>(null)
  return {
    previousFocus,
    rememberFocus() {
      previousFocus.value = document.activeElement
    },
    returnFocus(event: Event) {
      event.preventDefault()
      const focused = document.activeElement
      const isLost = !focused || focused === document.body || (event.target as Element).contains(focused)
      if (isLost && previousFocus.value instanceof HTMLElement) previousFocus.value.focus({ preventScroll: true })
    },
  }
}
