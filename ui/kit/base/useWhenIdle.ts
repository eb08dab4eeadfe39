import { nextTick, onScopeDispose, type Ref, ref } from 'vue'
import { logError } from '#client/util/errors.ts'

/** Maximum duration of deferred work before the next frame, in milliseconds. */
const TIME_SLICE = 8
/** Delay after which deferred work continues even on a busy page, in milliseconds. */
const MAX_DELAY = 100

/** Priorities of deferred work: first text fields, then text to read, then extras such as toolbars. */
const PRIORITIES = ['input', 'text', 'extra'] as const
type Priority = (typeof PRIORITIES)[number]

/** Pending work by priority. The latest runs first: it belongs to the lower end of the page. */
const waiting: Record<Priority, Set<() => void>> = { input: new Set(), text: new Set(), extra: new Set() }
let isRunning = false

const hasWaiting = () => PRIORITIES.some(priority => waiting[priority].size > 0)
function beginNext() {
  const queue = waiting[PRIORITIES.find(priority => waiting[priority].size > 0)!]
  const next = [...queue].at(-1)!
  queue.delete(next)
  next()
}

const waitUntilIdle = () =>
  new Promise<unknown>(resolve => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve, { timeout: MAX_DELAY })
    else setTimeout(resolve)
  })

async function runWaiting() {
  isRunning = true
  while (hasWaiting()) {
    await waitUntilIdle()
    const end = performance.now() + TIME_SLICE
    while (hasWaiting() && performance.now() < end) {
      beginNext()
      await nextTick().catch(logError)
    }
  }
  isRunning = false
}

/** Returns a ref that becomes true when the page is idle, in the order of the priorities. */
export function useWhenIdle(priority: Priority): Readonly<Ref<boolean>> {
  const isReady = ref(false)
  const begin = () => void (isReady.value = true)
  waiting[priority].add(begin)
  onScopeDispose(() => waiting[priority].delete(begin))
  if (!isRunning) void runWaiting()
  return isReady
}
