import { promiseTimeout } from '@vueuse/core'
import { nextTick, watch } from 'vue'
import { useRouter } from 'vue-router'
import { MAX_MESSAGES_PER_REQUEST } from '#client/model/chat/context.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { logError } from '#client/util/errors.ts'
import { usePendingRoute } from '#ui/kit/navigation/usePendingRoute.ts'
import type { ChatWindowInput } from '../context.ts'
import { focusMessage, isFocusInUse } from './focus.ts'
import { useScrollAnchoring } from './scrollAnchoring.ts'
import { selectedRange } from './selection.ts'

/** Time for newly rendered content around a message to reach its height, in milliseconds. */
const SETTLING_TIME = 100

/**
 * Scrolls to the message that the route links to. Without one, keeps the user's scroll position. In a busy chat, removes
 * the link from the route when the user has returned to the newest end. Otherwise, all messages since the linked one
 * would stay loaded, and each new one would block the page.
 */
export function useLinkedMessageScroll(
  { centerOn, handler, scrollWindow }: ChatWindowInput,
  loadAround: (target: number) => Promise<void>,
  isMessageInUse: () => boolean,
) {
  const [router, pendingRoute] = [useRouter(), usePendingRoute()]
  const anchoring = useScrollAnchoring(scrollWindow)
  let hasScrolled = false
  async function scrollToMessage(target: number) {
    if (!handler.value.getMessage(target)) await loadAround(target)
    let message: HTMLElement | null = null
    for (const wait of [nextTick, nextTick, () => promiseTimeout(0), () => promiseTimeout(SETTLING_TIME)]) {
      await wait()
      if (centerOn.value !== target) return
      if (!message?.isConnected) message = anchoring.center(target)
    }
    if (!message)
      useAlertStore().addNotificationAlert(
        'Message Not Found',
        'The message you were looking for could not be found.  It may have been deleted.',
      )
    else if (!isFocusInUse()) focusMessage(message)
    hasScrolled = true
  }
  watch(
    [centerOn, () => handler.value.hasLoaded, scrollWindow],
    ([target, isLoaded, isThere]) => {
      hasScrolled = false
      if (target === null) anchoring.release()
      else if (isLoaded && isThere) scrollToMessage(target).catch(logError)
    },
    { immediate: true, flush: 'post' },
  )
  watch(
    () => handler.value.loadedMessages.length,
    count => {
      if (centerOn.value === null || !hasScrolled || count <= MAX_MESSAGES_PER_REQUEST) return
      const isBusy = isMessageInUse() || selectedRange()?.collapsed === false || pendingRoute.value !== null
      if (!isBusy && scrollWindow.value?.scrollTop === 0) router.replace({ query: {} }).catch(logError)
    },
  )
}
