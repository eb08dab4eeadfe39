import { shallowRef } from 'vue'

/** Gives the focus back to where it was before a floating surface took it, unless it has moved on by then. */
export function useFocusReturn() {
  const before = shallowRef<Element | null>(null)
  return {
    before,
    rememberFocus() {
      before.value = document.activeElement
    },
    returnFocus(event: Event) {
      event.preventDefault()
      const focused = document.activeElement
      const isLost = !focused || focused === document.body || (event.target as Element).contains(focused)
      if (isLost && before.value instanceof HTMLElement) before.value.focus()
    },
  }
}
