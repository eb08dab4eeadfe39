import type { Editor } from '@tiptap/core'
import { computed, nextTick, provide, shallowRef, watch } from 'vue'
import { onBeforeRouteUpdate } from 'vue-router'
import { useDraftStore } from '#client/stores/draft.ts'
import { CHAT_CONTEXT_KEY, type ChatWindowContext, type ChatWindowInput } from '../context.ts'
import { useDeletedNews } from './deletedNews.ts'
import { useDrawing } from './drawing.ts'
import { useLeftMessages } from './leftMessages.ts'
import { useRereading } from './outages.ts'
import { useNewestEnd, useScrollKeys } from './scrolling.ts'
import { useSelectAll, useSelectedParts } from './selection.ts'
import { useArrivals } from './useArrivals.ts'
import { useCentring } from './useCentring.ts'
import { useGapClosing } from './useGapClosing.ts'
import { useMessageLoading } from './useMessageLoading.ts'
import { useMessageWindow } from './useMessageWindow.ts'
import { useWritersPlace } from './writersPlace.ts'

/** Puts together what a chat window shows, how it is loaded, and where the user reads and writes. */
export function useChatWindowContext(input: ChatWindowInput): ChatWindowContext {
  const { centerOn, handler, scrollWindow } = input
  const drafts = useDraftStore()
  const shown = useMessageWindow(input)
  const { windowSize, window, messages, loadedIds, showNewest } = shown
  const newestEnd = useNewestEnd(scrollWindow)
  const { showScrollToButton, showNewMessageButton } = newestEnd
  const { loadAround, ...loading } = useMessageLoading(input, shown)
  const { hasDoneInitialLoad } = loading
  function reset() {
    showNewest()
    showScrollToButton.value = showNewMessageButton.value = false
  }
  // Also of a chat that one leaves: browsers keep the field that was written in last, and with it all that was around.
  onBeforeRouteUpdate(reset)
  watch(hasDoneInitialLoad, reset)
  async function scrollToBottom() {
    showNewest()
    await nextTick()
    newestEnd.scrollToNewest()
  }
  // Without its link, a message and what surrounds it may not be shown any more.
  watch(centerOn, target => {
    if (target === null) void scrollToBottom()
  })

  useArrivals(shown, newestEnd)
  useGapClosing(input, shown, showScrollToButton)
  useDeletedNews(handler, shown)
  useLeftMessages(handler)
  useRereading(scrollWindow, loadedIds, handler)
  useCentring(input, loadAround)
  useScrollKeys(scrollWindow)
  const selectedParts = useSelectedParts()
  useSelectAll(scrollWindow, selectedParts.follow)

  return {
    handler,
    scrollWindow,
    windowSize,
    window,
    messages,
    ...loading,
    focusedMessage: computed(() => centerOn.value),
    drawing: useDrawing(messages, centerOn),
    selectedParts,
    showScrollToButton,
    showNewMessageButton,
    draft: computed(() => drafts.getDraft(handler.value.identifier)),
    setDraft: element => drafts.setDraft(handler.value.identifier, element),
    editor: shallowRef<Editor | null>(null),
    writersPlace: useWritersPlace(),
    scrollToBottom,
  }
}

export function provideChatWindowContext(input: ChatWindowInput) {
  const context = useChatWindowContext(input)
  provide(CHAT_CONTEXT_KEY, context)
  return context
}
