import { nextTick, onMounted, onScopeDispose, readonly, ref } from 'vue'

/** Shows a spinner only if loading takes longer than `delay` milliseconds. */
export function useDelayedSpinner(delay = 300) {
  const showSpinner = ref(false)
  let ended = false
  let atMount: ReturnType<typeof setTimeout> | undefined
  let atReset: ReturnType<typeof setTimeout> | undefined
  const start = () =>
    ended
      ? undefined
      : setTimeout(() => {
          showSpinner.value = true
        }, delay)

  onMounted(async () => {
    await nextTick()
    atMount = start()
  })
  onScopeDispose(() => {
    ended = true
    clearTimeout(atMount)
    clearTimeout(atReset)
  })
  async function reset() {
    clearTimeout(atReset)
    showSpinner.value = false
    await nextTick()
    clearTimeout(atReset)
    atReset = start()
  }
  return { showSpinner: readonly(showSpinner), reset }
}
