import { readonly, ref, watchEffect } from 'vue'

const STEP = 24

/**
 * How many entries of a list are drawn. Hundreds at once would hold up the page: each frame adds some. Something of
 * their size keeps the place of the others.
 */
export function useDrawnCount(total: () => number) {
  const drawn = ref(STEP)
  watchEffect(onCleanup => {
    if (drawn.value >= total()) return
    const frame = requestAnimationFrame(() => {
      drawn.value += STEP
    })
    onCleanup(() => cancelAnimationFrame(frame))
  })
  return readonly(drawn)
}
