import { useMutationObserver, useResizeObserver } from '@vueuse/core'
import { type Ref, shallowRef, watch } from 'vue'

/** Reports each time an element changes its size, or what lies in it comes, goes or changes its own. */
export function useContentResize(el: Readonly<Ref<HTMLElement | null>>, report: () => void) {
  const parts = shallowRef<HTMLElement[]>([])
  function findParts() {
    parts.value = el.value ? [el.value, ...(el.value.children as HTMLCollectionOf<HTMLElement>)] : []
  }
  watch(el, findParts, { immediate: true, flush: 'post' })
  useMutationObserver(el, findParts, { childList: true })
  useResizeObserver(parts, report)
}
