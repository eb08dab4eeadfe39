import { ref, watch } from 'vue'
import { usePendingRoute } from '#ui/kit/navigation/usePendingRoute.ts'

/** Delay before the loading state replaces the old page, in milliseconds. */
const LOADING_INDICATOR_DELAY = 100

/** Returns whether the next page is being loaded. */
export function usePageLoading() {
  const isLoading = ref(false)
  watch(
    usePendingRoute(),
    (to, _, onCleanup) => {
      if (!to) return void (isLoading.value = false)
      const timer = setTimeout(() => {
        isLoading.value = true
      }, LOADING_INDICATOR_DELAY)
      onCleanup(() => clearTimeout(timer))
    },
    { flush: 'sync' },
  )
  return { isLoading }
}
