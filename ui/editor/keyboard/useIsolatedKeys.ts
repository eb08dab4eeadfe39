import { type MaybeElementRef, useEventListener } from '@vueuse/core'

/** Hides key events in a picker from the text behind it, except for keys that close the picker. */
export function useIsolatedKeys(picker: MaybeElementRef<HTMLElement | null>) {
  useEventListener(picker, ['keydown', 'keypress', 'keyup'], (event: KeyboardEvent) => {
    if (event.key !== 'Escape' && event.key !== 'Tab') event.stopPropagation()
  })
}
