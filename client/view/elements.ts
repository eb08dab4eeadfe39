import { type Ref, shallowRef } from 'vue'
import { unbuilt } from '../unbuilt.ts'

/** Follows the size of an element; 0 by 0 while there is none. */
export const useElementSize: (element: Ref<HTMLElement | null>) => { width: Ref<number>; height: Ref<number> } = unbuilt

/** For the `:ref` of a template, where anything but an element counts as none. */
export function useElementTemplateRef(callback?: (element: Element | null) => void) {
  const templateRef = shallowRef<Element | null>(null)
  function setTemplateRef(value: unknown) {
    templateRef.value = value instanceof Element ? value : null
    callback?.(templateRef.value)
  }
  return { templateRef, setTemplateRef }
}
