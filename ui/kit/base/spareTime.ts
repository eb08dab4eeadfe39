import { nextTick, onScopeDispose, type Ref, ref } from 'vue'
import { logError } from '#client/util/errors.ts'

/** Maximum duration of deferred work before the next frame, in milliseconds. */
const SLICE = 8
/** Delay after which deferred work continues even on a busy page, in milliseconds. */
const PATIENCE = 100

/** Priorities of deferred work: first text fields, then text to read, then extras such as toolbars. */
const RANKS = ['input', 'text', 'extra'] as const
type Rank = (typeof RANKS)[number]

/** Pending work by rank. The latest runs first: it belongs to the lower end of the page. */
const waiting: Record<Rank, Set<() => void>> = { input: new Set(), text: new Set(), extra: new Set() }
let isAtWork = false

const isSomethingWaiting = () => RANKS.some(rank => waiting[rank].size > 0)
function beginNext() {
  const queue = waiting[RANKS.find(rank => waiting[rank].size > 0)!]
  const next = [...queue].at(-1)!
  queue.delete(next)
  next()
}

const spareTime = () =>
  new Promise<unknown>(go => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(go, { timeout: PATIENCE })
    else setTimeout(go)
  })

async function work() {
  isAtWork = true
  while (isSomethingWaiting()) {
    await spareTime()
    const end = performance.now() + SLICE
    while (isSomethingWaiting() && performance.now() < end) {
      beginNext()
      await nextTick().catch(logError)
    }
  }
  isAtWork = false
}

/** Returns a ref that becomes true when the page is idle, in the order of the ranks. */
export function useSpareTime(rank: Rank): Readonly<Ref<boolean>> {
  const isThere = ref(false)
  const begin = () => void (isThere.value = true)
  waiting[rank].add(begin)
  onScopeDispose(() => waiting[rank].delete(begin))
  if (!isAtWork) void work()
  return isThere
}
