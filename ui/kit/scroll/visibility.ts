import { type InjectionKey, inject, provide, type Ref, ref } from 'vue'
import { useViewObserver } from './useViewObserver.ts'

/** By default half of an element must be in view. */
export const VISIBILITY_THRESHOLD = 0.5
/** How far outside the container, in pixels, something is near. */
export const NEAR = 600
export const SCROLL_INJECTION_KEY: InjectionKey<ScrollVisibilityContext> = Symbol('scroll visibility')

interface Options {
  el: Readonly<Ref<HTMLElement | null>>
  rootMargin?: string
  threshold?: number
}
type ScrollListener = (container: HTMLElement | null) => void
export type ScrollVisibilityContext = ReturnType<typeof useScrollVisibilityContext>

/** Tells what is inside a scrolling element when it comes near, when it is seen, and when the element scrolls. */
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
    /** Returns what ends it. */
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
        // Of what is much higher than the container, never enough is seen. On the middle line, it fills half of that.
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
/** Outside any container it gives a context that never reports anything. */
export const injectScrollVisibilityContext = () =>
  inject(SCROLL_INJECTION_KEY, () => useScrollVisibilityContext(), true)
