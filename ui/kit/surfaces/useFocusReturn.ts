/** Gives the focus back to where it was before a floating surface took it, unless it has moved on by then. */
export function useFocusReturn() {
  let before: Element | null = null
  return {
    rememberFocus() {
      before = document.activeElement
    },
    returnFocus(event: Event) {
      event.preventDefault()
      const focused = document.activeElement
      const isLost = !focused || focused === document.body || (event.target as Element).contains(focused)
      if (isLost && before instanceof HTMLElement) before.focus()
    },
  }
}
