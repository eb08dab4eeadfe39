import { promiseTimeout, useEventListener, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, type Ref, ref, watch } from 'vue'
import { logError } from '#client/util/errors.ts'

/** How far from the newest message, in pixels, a way back to it is worth showing. */
const SCROLL_TO_DISTANCE = 200
/** Between two pages, in milliseconds. */
const PAGE_SPACING = 200
/** How near the oldest message, in pixels, the next page is loaded. */
const LOADING_DISTANCE = 200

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
  const wantsMore = () =>
    !isOver && scrollWindow.value !== null && distanceToOldest(scrollWindow.value) <= LOADING_DISTANCE && canLoadMore()

  async function check() {
    if (isLoading) return
    isLoading = true
    try {
      while (wantsMore()) {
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
  const reset = () => void check()
  useEventListener(scrollWindow, 'scroll', reset, { passive: true })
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

/**
 * Ends a smooth scroll. The browser measures its goal from the oldest message:
 * when older ones come in above, it would run on to the very first.
 */
export function endSmoothScroll(scrollWindow: HTMLElement | null) {
  if (!scrollWindow?.scrollTop) return
  for (const top of [1, -1]) scrollWindow.scrollBy({ top, behavior: 'instant' })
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

/** Brings a message to the middle of the window; false when it is not there. */
export function scrollToMessage(scrollWindow: HTMLElement, id: number): boolean {
  const message = scrollWindow.querySelector(`.message[data-message-id="${id}"]`)
  message?.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
  return message !== null
}
