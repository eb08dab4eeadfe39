import { type InjectionKey, inject, provide, type Ref, ref } from 'vue'
import { useViewObserver } from './useViewObserver.ts'

/** Fraction of an element that must be in view by default. */
export const VISIBILITY_THRESHOLD = 0.5
/** Maximum distance from the container at which an element is near, in pixels. */
export const NEAR = 600
export const SCROLL_INJECTION_KEY: InjectionKey<ScrollVisibilityContext> = Symbol('scroll visibility')

interface Options {
  el: Readonly<Ref<HTMLElement | null>>
  rootMargin?: string
  threshold?: number
}
type ScrollListener = (container: HTMLElement | null) => void
export type ScrollVisibilityContext = ReturnType<typeof useScrollVisibilityContext>

/** Reports when elements in a scrolling container come near or into view, and when the container scrolls. */
export function useScrollVisibilityContext(
  { el, rootMargin, threshold = VISIBILITY_THRESHOLD }: Options = { el: ref(null) },
) {
  const seen = useViewObserver(el, () => ({ rootMargin, threshold }))
  const near = useViewObserver(el, root => ({ root, rootMargin: `${NEAR}px` }))
  const onMiddleLine = useViewObserver(el, root => ({ root, rootMargin: '-50% 0px' }))
  const listeners = new Set<ScrollListener>()

  return {
    scrollingContainer: el,
    intersectionObserver: seen.observer,
    /** Returns a function that stops observing. */
    observeNearness: near.observe,
    observeVisibility(element: Element, onChange?: (visible: boolean) => void) {
      const isVisible = ref(false)
      let [isSeen, fillsHalf] = [false, false]
      function report() {
        isVisible.value = isSeen || fillsHalf
        onChange?.(isVisible.value)
      }
      const stops = [
        seen.observe(element, value => {
          isSeen = value
          report()
        }),
        // A very tall element never reaches the threshold. On the middle line, it fills half of the container.
        onMiddleLine.observe(element, value => {
          fillsHalf = value && element.clientHeight >= el.value!.clientHeight
          report()
        }),
      ]
      return {
        isVisible,
        unobserve() {
          for (const stop of stops) stop()
        },
      }
    },
    registerScrollListener(listener: ScrollListener) {
      listeners.add(listener)
      return { unregisterScrollListener: () => void listeners.delete(listener) }
    },
    onScroll() {
      for (const listener of listeners) listener(el.value)
    },
  }
}

export function provideScrollVisibilityContext(options: Options) {
  const context = useScrollVisibilityContext(options)
  provide(SCROLL_INJECTION_KEY, context)
  return context
}
/** Outside of any container, returns a context that never reports anything. */
export const injectScrollVisibilityContext = () =>
  inject(SCROLL_INJECTION_KEY, () => useScrollVisibilityContext(), true)
