import { onScopeDispose, ref } from 'vue'
import { type RouteLocationNormalized, useRouter } from 'vue-router'

/** Shorter waits go unnoticed: the old page stays in place for them. */
const PATIENCE = 100

/** Whether the next page is being fetched. */
export function usePageLoading() {
  const router = useRouter()
  const isLoading = ref(false)
  let awaited: RouteLocationNormalized | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function end(to: RouteLocationNormalized) {
    if (to !== awaited) return
    clearTimeout(timer)
    isLoading.value = false
  }
  const stops = [
    router.beforeEach(to => {
      awaited = to
      clearTimeout(timer)
      timer = setTimeout(() => {
        isLoading.value = true
      }, PATIENCE)
    }),
    router.afterEach(end),
    router.onError((_, to) => end(to)),
  ]
  onScopeDispose(() => {
    clearTimeout(timer)
    for (const stop of stops) stop()
  })
  return { isLoading }
}
