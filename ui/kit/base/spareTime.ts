import { nextTick, onScopeDispose, type Ref, ref } from 'vue'
import { logError } from '#client/util/errors.ts'

/** How long, in milliseconds, what can wait may take before the next frame is drawn. */
const SLICE = 8
/** After how long, in milliseconds, waiting work goes on in a busy page, too. */
const PATIENCE = 100

/** What comes first: where one writes, what one reads, then what is only seen when one looks for it. */
const RANKS = ['input', 'text', 'extra'] as const
type Rank = (typeof RANKS)[number]

/** Of each rank, the last comes first: what is asked for in the order of a page stands at its lower end. */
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

/** Becomes true once the page has time. */
export function useSpareTime(rank: Rank): Readonly<Ref<boolean>> {
  const isThere = ref(false)
  const begin = () => void (isThere.value = true)
  waiting[rank].add(begin)
  onScopeDispose(() => waiting[rank].delete(begin))
  if (!isAtWork) void work()
  return isThere
}
