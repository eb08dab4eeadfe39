import { type MaybeRef, type MaybeRefOrGetter, ref, toValue, unref, watch } from 'vue'
import { logError } from '#client/util/errors.ts'

interface InfiniteScrollOptions {
  disabled?: MaybeRef<boolean>
  /** Where the list starts. More entries are added at the other end. */
  startAt?: 'top' | 'bottom'
  threshold?: number
}

/**
 * Loads more entries near the end of a list, and tells when to show the button that scrolls back to its start.
 * `loadMore` can be called again while an earlier call is still running.
 */
export function useInfiniteScroll(
  el: MaybeRefOrGetter<HTMLElement | null>,
  loadMore?: () => Promise<unknown>,
  { disabled = false, startAt = 'top', threshold = 200 }: InfiniteScrollOptions = {},
) {
  const showScrollToButton = ref(false)
  watch(
    () => unref(disabled),
    isDisabled => {
      if (isDisabled) showScrollToButton.value = false
    },
    { flush: 'sync' },
  )

  async function update() {
    const element = toValue(el)
    if (!element || unref(disabled)) return
    const fromTop = element.scrollTop
    const fromBottom = element.scrollHeight - element.clientHeight - fromTop
    const [fromStart, fromEnd] = startAt === 'top' ? [fromTop, fromBottom] : [fromBottom, fromTop]
    const fits = element.scrollHeight <= element.clientHeight
    showScrollToButton.value = !fits && fromStart > threshold
    if (!fits && fromEnd <= threshold) await loadMore?.()
  }
  return {
    showScrollToButton,
    onScroll: () => void requestAnimationFrame(() => update().catch(logError)),
    toStart() {
      const element = toValue(el)
      element?.scrollTo({ top: startAt === 'top' ? 0 : element.scrollHeight, behavior: 'instant' })
    },
  }
}
