import { onScopeDispose } from 'vue'

/** Throttles or debounces a function. A pending call runs when the component is unmounted. */
export function useRateLimit(work: () => void) {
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
    /** Runs the function after `wait` milliseconds without another call. */
    debounce(wait: number) {
      clearTimeout(timer)
      timer = setTimeout(run, wait)
    },
    /** Runs the function at most once every `wait` milliseconds. */
    throttle(wait: number) {
      timer ??= setTimeout(run, Math.max(lastRun + wait - performance.now(), 0))
    },
  }
}
