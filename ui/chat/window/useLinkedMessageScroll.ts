import { promiseTimeout } from '@vueuse/core'
import { nextTick, watch } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowInput } from '../context.ts'
import { focusMessage, isFocusInUse } from './focus.ts'
import { useScrollAnchoring } from './scrollAnchoring.ts'

/** Time for newly rendered content around a message to reach its height, in milliseconds. */
const SETTLING_TIME = 100

/** Scrolls to the message that the route links to. Without one, keeps the user's scroll position. */
export function useLinkedMessageScroll(
  { centerOn, handler, scrollWindow }: ChatWindowInput,
  loadAround: (target: number) => Promise<void>,
) {
  const anchoring = useScrollAnchoring(scrollWindow)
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
  }
  watch(
    [centerOn, () => handler.value.hasLoaded, scrollWindow],
    ([target, isLoaded, isThere]) => {
      if (target === null) anchoring.release()
      else if (isLoaded && isThere) scrollToMessage(target).catch(logError)
    },
    { immediate: true, flush: 'post' },
  )
}
