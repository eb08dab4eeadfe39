import { type MaybeElementRef, useEventListener } from '@vueuse/core'

/** The text behind a picker doesn't hear what is typed there; what closes the picker does. */
export function useOwnKeys(picker: MaybeElementRef<HTMLElement | null>) {
  useEventListener(picker, ['keydown', 'keypress', 'keyup'], (event: KeyboardEvent) => {
    if (event.key !== 'Escape' && event.key !== 'Tab') event.stopPropagation()
  })
}
