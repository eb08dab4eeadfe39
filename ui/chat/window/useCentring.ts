import { promiseTimeout } from '@vueuse/core'
import { nextTick, watch } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowInput } from '../context.ts'
import { focusMessage, isOccupied } from './focus.ts'
import { useReadersPlace } from './readersPlace.ts'

/** Time for newly rendered content around a message to reach its height, in milliseconds. */
const SETTLING = 100

/** Scrolls to the message that the route links to. Without one, keeps the user's scroll position. */
export function useCentring(
  { centerOn, handler, scrollWindow }: ChatWindowInput,
  loadAround: (target: number) => Promise<void>,
) {
  const place = useReadersPlace(scrollWindow)
  async function centre(target: number) {
    if (!handler.value.getMessage(target)) await loadAround(target)
    let message: HTMLElement | null = null
    for (const wait of [nextTick, nextTick, () => promiseTimeout(0), () => promiseTimeout(SETTLING)]) {
      await wait()
      if (centerOn.value !== target) return
      if (!message?.isConnected) message = place.centre(target)
    }
    if (!message)
      useAlertStore().addNotificationAlert(
        'Message Not Found',
        'The message you were looking for could not be found.  It may have been deleted.',
      )
    else if (!isOccupied()) focusMessage(message)
  }
  watch(
    [centerOn, () => handler.value.hasLoaded, scrollWindow],
    ([target, isLoaded, isThere]) => {
      if (target === null) place.release()
      else if (isLoaded && isThere) centre(target).catch(logError)
    },
    { immediate: true, flush: 'post' },
  )
}
