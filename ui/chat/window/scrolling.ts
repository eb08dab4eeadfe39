import { useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref, watch } from 'vue'
import { logError } from '#client/util/errors.ts'

/** How far from the newest message, in pixels, a way back to it is worth showing. */
export const SCROLL_TO_DISTANCE = 200
/** Between two pages, in milliseconds. */
export const PAGE_SPACING = 200
/** How near the oldest message, in pixels, the next page is loaded. */
const LOADING_DISTANCE = 200

/** An offset of 0 is the newest message, older ones are below zero. */
const distanceToOldest = ({ scrollHeight, clientHeight, scrollTop }: HTMLElement) =>
  scrollHeight - clientHeight + scrollTop

/** Calls `loadMore`, page by page, at the oldest end and while the content does not fill the window. */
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
        await new Promise(resolve => setTimeout(resolve, PAGE_SPACING))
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

/** Brings a message to the middle of the window; false when it is not there. */
export function scrollToMessage(scrollWindow: HTMLElement, id: number): boolean {
  const message = scrollWindow.querySelector(`.message[data-message-id="${id}"]`)
  message?.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
  return message !== null
}
