import { onBeforeUnmount, watch } from 'vue'

/**
 * Makes screen readers announce the option that Enter would choose in a floating list, while the focus stays in the
 * text. `list` and `option` are element IDs.
 */
export function useActiveDescendant(focused: () => Element, list: string, option: () => string | null) {
  let element: Element | undefined
  function clear() {
    element?.removeAttribute('aria-controls')
    element?.removeAttribute('aria-activedescendant')
  }
  watch(
    option,
    id => {
      clear()
      if (id === null) return
      element = focused()
      element.setAttribute('aria-controls', list)
      element.setAttribute('aria-activedescendant', id)
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(clear)
}
