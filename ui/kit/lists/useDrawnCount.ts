import { readonly, ref, watchEffect } from 'vue'

/** With these, all else of the page is drawn as well. */
const FIRST = 12
const STEP = 24

/**
 * How many entries of a list are drawn. Hundreds at once would hold up the page: each frame adds some. Something of
 * their size keeps the place of the others.
 */
export function useDrawnCount(total: () => number) {
  const drawn = ref(FIRST)
  watchEffect(onCleanup => {
    // After a search has left out most of them, the others come back as they came.
    if (drawn.value > total() + 2 * STEP) drawn.value = Math.max(total(), FIRST)
    // It runs ahead, so that a single entry that is added later is there at once.
    if (drawn.value >= total() + STEP) return
    const frame = requestAnimationFrame(() => {
      drawn.value += STEP
    })
    onCleanup(() => cancelAnimationFrame(frame))
  })
  return readonly(drawn)
}
