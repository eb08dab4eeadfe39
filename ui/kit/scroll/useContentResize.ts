import { useMutationObserver, useResizeObserver } from '@vueuse/core'
import { type Ref, shallowRef, watch } from 'vue'

/** Calls `report` when an element or one of its children is resized, and when children are added or removed. */
export function useContentResize(el: Readonly<Ref<HTMLElement | null>>, report: () => void) {
  const parts = shallowRef<HTMLElement[]>([])
  function findParts() {
    parts.value = el.value ? [el.value, ...(el.value.children as HTMLCollectionOf<HTMLElement>)] : []
  }
  watch(el, findParts, { immediate: true, flush: 'post' })
  useMutationObserver(el, findParts, { childList: true })
  useResizeObserver(parts, report)
}
