import { onScopeDispose, type Ref, shallowRef, watch } from 'vue'

/**
 * Observes all elements inside a container with a single observer, since there may be thousands. Callbacks run when an
 * element enters or leaves the view, which the options define. Elements can be observed before the container exists.
 */
export function useViewObserver(
  container: Readonly<Ref<HTMLElement | null>>,
  optionsFor: (root: HTMLElement) => IntersectionObserverInit,
) {
  const observer = shallowRef<IntersectionObserver | null>(null)
  const observed = new Map<Element, (isInView: boolean) => void>()
  function observeIn(root: HTMLElement | null) {
    observer.value?.disconnect()
    observer.value =
      root &&
      new IntersectionObserver(entries => {
        for (const { isIntersecting, target } of entries) observed.get(target)?.(isIntersecting)
      }, optionsFor(root))
    for (const element of observed.keys()) observer.value?.observe(element)
  }
  watch(container, observeIn, { immediate: true, flush: 'post' })
  onScopeDispose(() => observeIn(null))

  return {
    observer,
    /** Observes an element. A new callback replaces the previous one, and is called with the current state. */
    observe(element: Element, onChange: (isInView: boolean) => void) {
      if (observed.has(element)) observer.value?.unobserve(element)
      observed.set(element, onChange)
      observer.value?.observe(element)
      return () => {
        if (observed.get(element) !== onChange) return
        observed.delete(element)
        observer.value?.unobserve(element)
      }
    },
  }
}
