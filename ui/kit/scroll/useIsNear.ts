import { type MaybeComputedElementRef, unrefElement } from '@vueuse/core'
import { onBeforeUnmount, onMounted, readonly, ref } from 'vue'
import { injectScrollVisibilityContext } from './visibility.ts'

const MARGIN = 800

/** One observer for all parts of a container, which may be thousands. */
const observed = new WeakMap<HTMLElement, ReturnType<typeof observeParts>>()
function observeParts(root: HTMLElement) {
  const waiting = new Map<Element, () => void>()
  const observer = new IntersectionObserver(
    entries => {
      for (const { isIntersecting, target } of entries) if (isIntersecting) waiting.get(target)?.()
    },
    { root, rootMargin: `${MARGIN}px` },
  )
  return {
    add(element: Element, approach: () => void) {
      waiting.set(element, approach)
      observer.observe(element)
    },
    remove(element: Element) {
      waiting.delete(element)
      observer.unobserve(element)
    },
  }
}

/**
 * Whether a part of a page has come near to what is seen of it. Long lists open at once when their entries wait for it.
 * What is in sight from the beginning is there before anything is painted; so is all that doesn't scroll.
 */
export function useIsNear(el: MaybeComputedElementRef) {
  const isNear = ref(false)
  const { scrollingContainer } = injectScrollVisibilityContext()
  let stop = () => {}

  onMounted(() => {
    const [element, root] = [unrefElement(el), scrollingContainer.value]
    const { left, top } = element?.getBoundingClientRect() ?? { left: 0, top: 0 }
    if (!element || !root || (top < innerHeight + MARGIN && left < innerWidth + MARGIN)) {
      isNear.value = true
      return
    }
    if (!observed.has(root)) observed.set(root, observeParts(root))
    const parts = observed.get(root)!
    stop = () => parts.remove(element)
    parts.add(element, () => {
      isNear.value = true
      stop()
    })
  })
  onBeforeUnmount(() => stop())
  return readonly(isNear)
}
