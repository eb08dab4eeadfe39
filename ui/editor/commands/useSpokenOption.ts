import { onBeforeUnmount, watch } from 'vue'

/**
 * The focus stays in the text while a list floats beside it: this has the option read aloud that Enter would choose.
 * Both are named by their ids.
 */
export function useSpokenOption(focused: () => Element, list: string, option: () => string | null) {
  let element: Element | undefined
  function silence() {
    element?.removeAttribute('aria-controls')
    element?.removeAttribute('aria-activedescendant')
  }
  watch(
    option,
    id => {
      silence()
      if (id === null) return
      element = focused()
      element.setAttribute('aria-controls', list)
      element.setAttribute('aria-activedescendant', id)
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(silence)
}
