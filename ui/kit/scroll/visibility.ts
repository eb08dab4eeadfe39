import { type InjectionKey, inject, onBeforeUnmount, onMounted, provide, type Ref, ref, shallowRef } from 'vue'

/** By default half of an element must be in view. */
export const VISIBILITY_THRESHOLD = 0.5
export const SCROLL_INJECTION_KEY: InjectionKey<ScrollVisibilityContext> = Symbol('scroll visibility')

interface Options {
  el: Readonly<Ref<HTMLElement | null>>
  rootMargin?: string
  threshold?: number
}
type ScrollListener = (container: HTMLElement | null) => void
export type ScrollVisibilityContext = ReturnType<typeof useScrollVisibilityContext>

/** Tells what is inside a scrolling element when it is seen, and when the element scrolls. */
export function useScrollVisibilityContext(
  { el, rootMargin, threshold = VISIBILITY_THRESHOLD }: Options = { el: ref(null) },
) {
  const intersectionObserver = shallowRef<IntersectionObserver | null>(null)
  /** Told by two observers: the first never sees enough of what is much higher than the container. */
  let observers: IntersectionObserver[] = []
  const watched = new Map<Element, (visible: boolean) => void>()
  const listeners = new Set<ScrollListener>()

  onMounted(() => {
    if (!el.value) return
    const root = el.value
    const seen = [new WeakSet<Element>(), new WeakSet<Element>()] as const
    const observe = (at: 0 | 1, options: IntersectionObserverInit, counts = (_: Element) => true) =>
      new IntersectionObserver(entries => {
        for (const { target, isIntersecting } of entries) {
          if (isIntersecting && counts(target)) seen[at].add(target)
          else seen[at].delete(target)
          watched.get(target)?.(seen.some(elements => elements.has(target)))
        }
      }, options)
    observers = [
      observe(0, { rootMargin, threshold }),
      // What is higher than the container fills half of it as long as it is on its middle line.
      observe(1, { root, rootMargin: '-50% 0px' }, ({ clientHeight }) => clientHeight >= root.clientHeight),
    ]
    for (const element of watched.keys()) for (const observer of observers) observer.observe(element)
    intersectionObserver.value = observers[0]!
  })
  onBeforeUnmount(() => {
    for (const observer of observers) observer.disconnect()
    observers = []
    intersectionObserver.value = null
  })

  return {
    scrollingContainer: el,
    intersectionObserver,
    /** An element that is watched already gets the new callback. */
    observeVisibility(element: Element, onChange?: (visible: boolean) => void) {
      const isVisible = ref(false)
      function report(visible: boolean) {
        isVisible.value = visible
        onChange?.(visible)
      }
      watched.set(element, report)
      for (const observer of observers) observer.observe(element)
      return {
        isVisible,
        unobserve() {
          if (watched.get(element) !== report) return
          watched.delete(element)
          for (const observer of observers) observer.unobserve(element)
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
