import { type Ref, shallowRef, watch } from 'vue'

/** Tracks the size of an element, including its border. Without an element, the size is 0 by 0. */
export function useElementSize(element: Ref<HTMLElement | null>) {
  const width = shallowRef(0)
  const height = shallowRef(0)
  function set(inline: number, block: number) {
    width.value = inline
    height.value = block
  }
  watch(
    element,
    (followed, _previous, onCleanup) => {
      if (!followed) return set(0, 0)
      set(followed.offsetWidth, followed.offsetHeight)
      const observer = new ResizeObserver(([entry]) => {
        const box = entry?.borderBoxSize?.[0]
        if (box) set(box.inlineSize, box.blockSize)
        else set(followed.offsetWidth, followed.offsetHeight)
      })
      observer.observe(followed, { box: 'border-box' })
      onCleanup(() => observer.disconnect())
    },
    { immediate: true },
  )
  return { width, height }
}

/** Creates a function for the `:ref` of a template. Anything but an element counts as null. */
export function useElementTemplateRef(callback?: (element: Element | null) => void) {
  const templateRef = shallowRef<Element | null>(null)
  function setTemplateRef(value: unknown) {
    templateRef.value = value instanceof Element ? value : null
    callback?.(templateRef.value)
  }
  return { templateRef, setTemplateRef }
}
