import { watch } from 'vue'
import { MAX_MESSAGES_PER_REQUEST, MESSAGE_WINDOW_SIZE } from '#client/model/chat/context.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowInput } from '../context.ts'
import { nextMissingIds } from './messageWindow.ts'
import { selectedRange } from './selection.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/**
 * Loads missing messages between the loaded ones. Outages, earlier visits and jumps to linked messages leave such gaps.
 * At the newest end, old messages are removed from memory instead if there are too many, since each new message would
 * then block the page. `mustKeepMessages` tells whether the user still needs the old ones.
 */
export function useMissingMessages(
  { centerOn, handler }: ChatWindowInput,
  { loaded, showNewest }: MessageWindow,
  mustKeepMessages: () => boolean,
) {
  const chat = useChatStore()
  async function closeGaps() {
    const missing = handler.value.getMissingMessageIds()
    const isSelecting = selectedRange()?.collapsed === false
    const isAtEnd = centerOn.value === null && !mustKeepMessages() && !isSelecting
    // Load or keep this many messages only for a user who reads older ones.
    const isTooMuch = Math.max(missing.length, loaded.value.length) > MAX_MESSAGES_PER_REQUEST
    if (isAtEnd && isTooMuch) {
      const near = loaded.value.filter(({ state }) => state.isActive).at(-2 * MESSAGE_WINDOW_SIZE)?.id ?? 0
      handler.value.unloadMessagesBefore(Math.max(near, (missing.at(-1) ?? -1) + 1))
      showNewest()
    } else await handler.value.loadSpecificMessages([...nextMissingIds(missing, centerOn.value)]).catch(logError)
  }
  watch([() => loaded.value.length, () => chat.outages], closeGaps, { immediate: true })
}
