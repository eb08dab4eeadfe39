import { computed, ref, toRaw } from 'vue'
import { MESSAGE_WINDOW_SIZE } from '#client/model/chat/context.ts'
import type { ChatWindowInput } from '../context.ts'
import { canLoadMore, messageWindow, withinWindow } from './messageWindow.ts'

export type MessageWindow = ReturnType<typeof useMessageWindow>

/** Determines which of the loaded messages a chat window shows. */
export function useMessageWindow({ centerOn, handler }: ChatWindowInput) {
  const windowSize = ref(MESSAGE_WINDOW_SIZE)
  const loaded = computed(() => handler.value.loadedMessages)
  const loadedIds = computed(() => loaded.value.map(message => toRaw(message).id))
  const displayable = computed(() => handler.value.assembleMessages(loaded.value))
  const state = () => ({
    loadedIds: loadedIds.value,
    displayableCount: displayable.value.length,
    windowSize: windowSize.value,
    target: centerOn.value,
  })
  const window = computed(() => messageWindow(state()))
  const messages = computed(() => {
    const shown = withinWindow(loaded.value, window.value)
    return shown.length === loaded.value.length ? displayable.value : handler.value.assembleMessages(shown)
  })

  /** Shows older messages that are already loaded. Returns false if there are none. */
  function showMore() {
    const { from } = window.value
    const { length } = displayable.value
    // Around a linked message, everything up to the newest is already shown, so a single step might add nothing.
    while (windowSize.value < length && window.value.from === from)
      windowSize.value = Math.min(windowSize.value + MESSAGE_WINDOW_SIZE, length)
    return window.value.from !== from
  }
  return {
    windowSize,
    window,
    messages,
    loaded,
    loadedIds,
    canLoadMore: () => canLoadMore(state()),
    showMore,
    showNewest() {
      windowSize.value = MESSAGE_WINDOW_SIZE
    },
  }
}
