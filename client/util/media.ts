import { type Ref, shallowRef } from 'vue'

/** From this width on, in CSS pixels, the page has its desktop layout. */
export const DESKTOP_BREAKPOINT = 1025

/** Follows a media query for the life of the page; false where nothing is drawn. */
export function mediaQuery(query: string): Readonly<Ref<boolean>> {
  const list = globalThis.matchMedia?.(query)
  const matches = shallowRef(list?.matches ?? false)
  list?.addEventListener('change', event => {
    matches.value = event.matches
  })
  return matches
}
