import { onScopeDispose, type Ref, shallowRef } from 'vue'

/** Minimum width of the desktop layout, in CSS pixels. */
export const DESKTOP_BREAKPOINT = 1025

/** Returns whether a media query matches, updated until the current scope ends. Always false outside a browser. */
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
