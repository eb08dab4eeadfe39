import { type MaybeComputedElementRef, unrefElement, useIntersectionObserver } from '@vueuse/core'
import { onMounted, ref } from 'vue'
import { injectScrollVisibilityContext } from '#ui/kit/scroll/visibility.ts'

const MARGIN = 800

/**
 * Whether a part of a page has come near to what is seen of it. Long lists open at once when their entries wait for it.
 * What is in sight from the beginning is there before anything is painted; so is all that doesn't scroll.
 */
export function useIsNear(el: MaybeComputedElementRef) {
  const isNear = ref(false)
  const { scrollingContainer: root } = injectScrollVisibilityContext()
  const { stop } = useIntersectionObserver(el, entries => approach(entries.some(entry => entry.isIntersecting)), {
    root,
    rootMargin: `${MARGIN}px`,
  })
  function approach(near: boolean) {
    if (!near) return
    isNear.value = true
    stop()
  }
  const top = () => unrefElement(el)?.getBoundingClientRect().top ?? 0
  onMounted(() => approach(!root.value || top() < innerHeight + MARGIN))
  return isNear
}
