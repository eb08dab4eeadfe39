import { onScopeDispose } from 'vue'

/** Does work now or, while it is asked for often, only now and then. What still waits is done when its owner goes. */
export function usePacedRun(work: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let lastRun = Number.NEGATIVE_INFINITY
  function run() {
    clearTimeout(timer)
    timer = undefined
    lastRun = performance.now()
    work()
  }
  onScopeDispose(() => {
    if (timer !== undefined) run()
  })
  return {
    run,
    /** Once nobody has asked for so many milliseconds. */
    debounce(wait: number) {
      clearTimeout(timer)
      timer = setTimeout(run, wait)
    },
    /** At most once in so many milliseconds. */
    throttle(wait: number) {
      timer ??= setTimeout(run, Math.max(lastRun + wait - performance.now(), 0))
    },
  }
}
