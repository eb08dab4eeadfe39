import { computed } from 'vue'
import { mediaQuery } from '#client/util/media.ts'

/** Whether the query matches, or does not when inverted. */
export function useMediaQuery(query: string, invert = false) {
  const found = mediaQuery(query)
  return { matches: computed(() => found.value !== invert) }
}
