import { promiseTimeout, useEventListener, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, type Ref, ref, watch } from 'vue'
import { logError } from '#client/util/errors.ts'

/** How far from the newest message, in pixels, a way back to it is worth showing. */
const SCROLL_TO_DISTANCE = 200
/** Between two pages, in milliseconds. */
const PAGE_SPACING = 200
/** How near the oldest message, in pixels, the next page is loaded: earlier for whoever is on the way there. */
const [LOADING_DISTANCE, DISTANCE_ON_THE_WAY] = [200, 1000]

/** An offset of 0 is the newest message, older ones are below zero. */
const distanceToOldest = ({ scrollHeight, clientHeight, scrollTop }: HTMLElement) =>
  scrollHeight - clientHeight + scrollTop

/** Pagination: calls `loadMore`, page by page, at the oldest end and while the content does not fill the window. */
export function useOlderMessages(
  scrollWindow: Readonly<Ref<HTMLElement | null>>,
  { canLoadMore, loadMore }: { canLoadMore(): boolean; loadMore(): Promise<void> },
) {
  let isLoading = false
  let isOver = false
  onScopeDispose(() => {
    isOver = true
  })
  const wantsMore = (distance: number) =>
    !isOver && scrollWindow.value !== null && distanceToOldest(scrollWindow.value) <= distance && canLoadMore()

  async function check(distance: number) {
    if (isLoading) return
    isLoading = true
    try {
      while (wantsMore(distance)) {
        await loadMore()
        await promiseTimeout(PAGE_SPACING)
      }
    } catch (error) {
      // The next scrolling tries again.
      logError(error)
    } finally {
      isLoading = false
    }
  }
  const reset = () => void check(LOADING_DISTANCE)
  let top = 0
  function onScroll() {
    const before = top
    top = scrollWindow.value!.scrollTop
    void check(top < before ? DISTANCE_ON_THE_WAY : LOADING_DISTANCE)
  }
  useEventListener(scrollWindow, 'scroll', onScroll, { passive: true })
  useEventListener(window, 'resize', reset, { passive: true })
  watch(scrollWindow, reset, { flush: 'post' })
  return { reset }
}

/** Knows whether the user has scrolled away from the newest message, and leads back to it. */
export function useNewestEnd(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  const showScrollToButton = ref(false)
  const showNewMessageButton = ref(false)
  function update() {
    if (!scrollWindow.value) return console.warn('NO SCROLL WINDOW')
    showScrollToButton.value = scrollWindow.value.scrollTop < -SCROLL_TO_DISTANCE
    if (!showScrollToButton.value) showNewMessageButton.value = false
  }
  useEventListener(scrollWindow, 'scroll', () => requestAnimationFrame(update), { passive: true })

  const toEnd = () => scrollWindow.value?.scrollTo({ top: 0, behavior: 'instant' })
  // Pictures and late layout can move the end.
  const again = useTimeoutFn(toEnd, 10, { immediate: false })
  function scrollToNewest() {
    toEnd()
    again.start()
  }
  return { showScrollToButton, showNewMessageButton, scrollToNewest }
}

const PAGE = 0.875
/** Where a key leads to. */
const KEYS: Record<string, (scrollWindow: HTMLElement) => number> = {
  Home: ({ scrollHeight }) => -scrollHeight,
  End: () => 0,
  PageUp: ({ scrollTop, clientHeight }) => scrollTop - PAGE * clientHeight,
  PageDown: ({ scrollTop, clientHeight }) => scrollTop + PAGE * clientHeight,
}
/** Scrolls by keys at once: the browser's smooth way would stop where what comes into view takes its height. */
export function useScrollKeys(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  useEventListener(scrollWindow, 'keydown', event => {
    const { key, target, altKey, ctrlKey, metaKey, shiftKey } = event
    const [goal, el] = [KEYS[key], scrollWindow.value]
    if (!goal || !el || target !== el || altKey || ctrlKey || metaKey || shiftKey) return
    event.preventDefault()
    el.scrollTo({ top: goal(el), behavior: 'instant' })
  })
}
