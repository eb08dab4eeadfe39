import { ref, watch } from 'vue'
import { useAwaitedRoute } from '#ui/kit/navigation/useAwaitedRoute.ts'

/** Delay before the loading state replaces the old page, in milliseconds. */
const PATIENCE = 100

/** Returns whether the next page is being loaded. */
export function usePageLoading() {
  const isLoading = ref(false)
  watch(
    useAwaitedRoute(),
    (to, _, onCleanup) => {
      if (!to) return void (isLoading.value = false)
      const timer = setTimeout(() => {
        isLoading.value = true
      }, PATIENCE)
      onCleanup(() => clearTimeout(timer))
    },
    { flush: 'sync' },
  )
  return { isLoading }
}
