import { useIntervalFn } from '@vueuse/core'
import { readonly, ref } from 'vue'

/** Returns the number of visible dots of an animated ellipsis. */
export function useEllipsis() {
  const ellipsisCount = ref(0)
  const { pause, resume } = useIntervalFn(
    () => {
      ellipsisCount.value = (ellipsisCount.value + 1) % 4
    },
    500,
    { immediate: false },
  )
  function startEllipsisInterval() {
    pause()
    ellipsisCount.value = 0
    resume()
  }
  return { ellipsisCount: readonly(ellipsisCount), startEllipsisInterval }
}
