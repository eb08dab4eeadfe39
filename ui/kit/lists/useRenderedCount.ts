import { readonly, ref, watchEffect } from 'vue'

/** Number of entries that are rendered at once, together with the rest of the page. */
const FIRST = 12
const STEP = 24

/**
 * Returns how many entries of a list to render. Hundreds at once would block the page, so each frame adds some. The
 * caller must reserve the space of the remaining entries.
 */
export function useRenderedCount(total: () => number) {
  const renderedCount = ref(FIRST)
  watchEffect(onCleanup => {
    // After a search has removed most entries, start again, so that they return over several frames, too.
    if (renderedCount.value > total() + 2 * STEP) renderedCount.value = Math.max(total(), FIRST)
    // The count stays above the total, so that a single new entry is rendered at once.
    if (renderedCount.value >= total() + STEP) return
    const frame = requestAnimationFrame(() => {
      renderedCount.value += STEP
    })
    onCleanup(() => cancelAnimationFrame(frame))
  })
  return readonly(renderedCount)
}
