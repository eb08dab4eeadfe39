import { useEventListener } from '@vueuse/core'
import { type Ref, watch } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import { logError } from '#client/util/errors.ts'

/** Resumes sending messages that other windows couldn't send, when a chat opens and when the window gets the focus. */
export function useUnsentMessageTakeover(handler: Readonly<Ref<ChatHandler>>) {
  function takeOver() {
    if (handler.value.hasLoaded) handler.value.takeOverPendingMessages().catch(logError)
  }
  watch([handler, () => handler.value.hasLoaded], takeOver, { immediate: true })
  useEventListener(window, 'focus', takeOver)
}
