import { promiseTimeout, useEventListener, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, type Ref, ref, watch } from 'vue'
import { logError } from '#client/util/errors.ts'

/** Distance from the newest message at which the scroll button appears, in pixels. */
const SCROLL_TO_DISTANCE = 200
/** Delay between two pages, in milliseconds. */
const PAGE_SPACING = 200
/**
 * Distances from the oldest message at which the next page loads, in pixels: normally, and while the user scrolls up.
 */
const [LOADING_DISTANCE, DISTANCE_ON_THE_WAY] = [200, 1000]

/** Returns the distance to the oldest message. `scrollTop` is 0 at the newest message, and negative above it. */
const distanceToOldest = ({ scrollHeight, clientHeight, scrollTop }: HTMLElement) =>
  scrollHeight - clientHeight + scrollTop

/** Loads older messages page by page, near the oldest end and while the content doesn't fill the window. */
export function useOlderMessages(
  scrollWindow: Readonly<Ref<HTMLElement | null>>,
  { canLoadMore, loadMore }: { canLoadMore(): boolean; loadMore(): Promise<void> },
) {
  let isLoading = false
  let isDisposed = false
  onScopeDispose(() => {
    isDisposed = true
  })
  const wantsMore = (distance: number) =>
    !isDisposed && scrollWindow.value !== null && distanceToOldest(scrollWindow.value) <= distance && canLoadMore()

  async function check(distance: number) {
    if (isLoading) return
    isLoading = true
    try {
      while (wantsMore(distance)) {
        await loadMore()
        await promiseTimeout(PAGE_SPACING)
      }
    } catch (error) {
      // The next scroll event tries again.
      logError(error)
    } finally {
      isLoading = false
    }
  }
  const loadIfNeeded = () => void check(LOADING_DISTANCE)
  let top = 0
  function onScroll() {
    const before = top
    top = scrollWindow.value!.scrollTop
    void check(top < before ? DISTANCE_ON_THE_WAY : LOADING_DISTANCE)
  }
  useEventListener(scrollWindow, 'scroll', onScroll, { passive: true })
  useEventListener(window, 'resize', loadIfNeeded, { passive: true })
  watch(scrollWindow, loadIfNeeded, { flush: 'post' })
  return { loadIfNeeded }
}

/** Tracks whether the user has scrolled away from the newest message, and scrolls back to it. */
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
  // Scroll again, since loading pictures and late layout changes can move the end.
  const again = useTimeoutFn(toEnd, 10, { immediate: false })
  function scrollToNewest() {
    toEnd()
    again.start()
  }
  return { showScrollToButton, showNewMessageButton, scrollToNewest }
}

/** Part of the viewport's height that Page Up and Page Down scroll. */
const PAGE = 0.875
/** Scroll position after each key. */
const KEYS: Record<string, (scrollWindow: HTMLElement) => number> = {
  Home: ({ scrollHeight }) => -scrollHeight,
  End: () => 0,
  PageUp: ({ scrollTop, clientHeight }) => scrollTop - PAGE * clientHeight,
  PageDown: ({ scrollTop, clientHeight }) => scrollTop + PAGE * clientHeight,
}
/**
 * Scrolls by keys without animation: the browser's smooth scrolling would stop when newly rendered content changes its
 * height.
 */
export function useScrollKeys(scrollWindow: Readonly<Ref<HTMLElement | null>>) {
  useEventListener(scrollWindow, 'keydown', event => {
    const { key, target, altKey, ctrlKey, metaKey, shiftKey } = event
    const [goal, el] = [KEYS[key], scrollWindow.value]
    if (!goal || !el || target !== el || altKey || ctrlKey || metaKey || shiftKey) return
    event.preventDefault()
    el.scrollTo({ top: goal(el), behavior: 'instant' })
  })
}
