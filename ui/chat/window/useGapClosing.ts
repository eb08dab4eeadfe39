import { type Ref, watch } from 'vue'
import { LARGEST_REQUEST } from '#client/model/chat/context.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowInput } from '../context.ts'
import { nextMissing } from './messageWindow.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/** Loads what is missing between the loaded messages: an outage, another visit or a leap to a target leaves gaps. */
export function useGapClosing(
  { centerOn, handler }: ChatWindowInput,
  { loaded, showNewest }: MessageWindow,
  isReadingAbove: Readonly<Ref<boolean>>,
) {
  const chat = useChatStore()
  async function closeGaps() {
    const missing = handler.value.getMissingMessageIds()
    const isAtEnd = centerOn.value === null && !isReadingAbove.value && chat.editingMessage === null
    if (isAtEnd && missing.length > LARGEST_REQUEST) {
      // So much is only fetched for who reads there.
      handler.value.forgetMessagesBefore(missing.at(-1)! + 1)
      showNewest()
    } else await handler.value.loadSpecificMessages([...nextMissing(missing, centerOn.value)]).catch(logError)
  }
  watch([() => loaded.value.length, () => chat.outages], closeGaps, { immediate: true })
}
