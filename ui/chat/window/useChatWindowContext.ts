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

/** Creates the context of a chat window, and sets up loading, scrolling, selection and focus. */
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
  // Also when the user leaves a chat: browsers keep the last edited field in memory, and with it everything around it.
  onBeforeRouteUpdate(reset)
  watch(hasDoneInitialLoad, reset)
  async function scrollToBottom() {
    showNewest()
    await nextTick()
    newestEnd.scrollToNewest()
  }
  // Without its link, a message and those around it may no longer be part of the window.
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
