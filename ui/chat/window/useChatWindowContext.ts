import type { Editor } from '@tiptap/core'
import { computed, nextTick, provide, ref, shallowRef, watch } from 'vue'
import { onBeforeRouteUpdate } from 'vue-router'
import { useChatStore } from '#client/stores/chat.ts'
import { useDraftStore } from '#client/stores/draft.ts'
import { CHAT_CONTEXT_KEY, type ChatWindowContext, type ChatWindowInput } from '../context.ts'
import { useFocusTransfer } from './focusTransfer.ts'
import { useRenderScheduler } from './renderScheduler.ts'
import { useNewestEnd, useScrollKeys } from './scrolling.ts'
import { useSelectAll, useSelectedParts } from './selection.ts'
import { useDeletedMessageNotifications } from './useDeletedMessageNotifications.ts'
import { useLinkedMessageScroll } from './useLinkedMessageScroll.ts'
import { useMessageLoading } from './useMessageLoading.ts'
import { useMessageWindow } from './useMessageWindow.ts'
import { useMissingMessages } from './useMissingMessages.ts'
import { useNewMessages } from './useNewMessages.ts'
import { useReloadAfterOutage } from './useReloadAfterOutage.ts'
import { useUnsentMessageTakeover } from './useUnsentMessageTakeover.ts'

/** Creates the context of a chat window, and sets up loading, scrolling, selection and focus. */
export function useChatWindowContext(input: ChatWindowInput): ChatWindowContext {
  const { centerOn, handler, scrollWindow } = input
  const [chat, drafts] = [useChatStore(), useDraftStore()]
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

  const reactingTo = ref<number | null>(null)
  /** Whether the user is editing or reacting to a message, which must stay rendered meanwhile. */
  const isMessageInUse = () => chat.editingMessage !== null || reactingTo.value !== null
  useNewMessages(shown, newestEnd, isMessageInUse)
  useMissingMessages(input, shown, () => showScrollToButton.value || isMessageInUse())
  useDeletedMessageNotifications(handler, shown)
  useUnsentMessageTakeover(handler)
  useReloadAfterOutage(scrollWindow, loadedIds, handler)
  useLinkedMessageScroll(input, loadAround, isMessageInUse)
  useScrollKeys(scrollWindow)
  const selectedParts = useSelectedParts()
  useSelectAll(scrollWindow, selectedParts.update)

  return {
    handler,
    scrollWindow,
    windowSize,
    window,
    messages,
    ...loading,
    focusedMessage: computed(() => centerOn.value),
    reactingTo,
    renderScheduler: useRenderScheduler(messages, centerOn),
    selectedParts,
    showScrollToButton,
    showNewMessageButton,
    draft: computed(() => drafts.getDraft(handler.value.identifier)),
    setDraft: element => drafts.setDraft(handler.value.identifier, element),
    editor: shallowRef<Editor | null>(null),
    focusSnapshot: useFocusTransfer(),
    scrollToBottom,
  }
}

export function provideChatWindowContext(input: ChatWindowInput) {
  const context = useChatWindowContext(input)
  provide(CHAT_CONTEXT_KEY, context)
  return context
}
