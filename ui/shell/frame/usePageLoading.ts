import { ref, watch } from 'vue'
import { useAwaitedRoute } from '#ui/kit/navigation/useAwaitedRoute.ts'

/** Shorter waits go unnoticed: the old page stays in place for them. */
const PATIENCE = 100

/** Whether the next page is being fetched. */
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
