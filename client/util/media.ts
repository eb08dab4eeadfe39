import { onScopeDispose, type Ref, shallowRef } from 'vue'

/** From this width on, in CSS pixels, the page has its desktop layout. */
export const DESKTOP_BREAKPOINT = 1025

/** Follows a media query for as long as who asks is there; false where nothing is drawn. */
export function mediaQuery(query: string): Readonly<Ref<boolean>> {
  const list = globalThis.matchMedia?.(query)
  const matches = shallowRef(list?.matches ?? false)
  const follow = (event: MediaQueryListEvent) => {
    matches.value = event.matches
  }
  list?.addEventListener('change', follow)
  onScopeDispose(() => list?.removeEventListener('change', follow), true)
  return matches
}
