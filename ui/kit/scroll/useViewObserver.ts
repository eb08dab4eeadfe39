import { onScopeDispose, type Ref, shallowRef, watch } from 'vue'

/**
 * One observer for all elements inside a container, which may be thousands. Each is told when it comes into view and
 * when it leaves; what counts as in view, the options say. Elements may be there before the container.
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
    /** An element that is observed already gets the new callback, which is told where it is. */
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
