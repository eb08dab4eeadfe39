import { computed, nextTick, ref, watch } from 'vue'
import { WINDOW_SIZE } from '#client/model/chat/context.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { describeError } from '#client/util/describeError.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowInput } from '../context.ts'
import { useOlderMessages } from './scrolling.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/** Loads the newest messages of a chat, those around a target, and page by page the older ones. */
export function useMessageLoading({ centerOn, handler, scrollWindow }: ChatWindowInput, shown: MessageWindow) {
  const { windowSize, messages, loadedIds } = shown
  const hasDoneInitialLoad = computed(() => handler.value.hasLoaded)

  /** The server has nothing older than this message. */
  let oldest: number | null = null
  /** While the first messages or those around a target are under way, no other page is asked for. */
  let loads = 0
  async function withoutPaging(load: () => Promise<unknown>) {
    loads++
    try {
      await load()
    } finally {
      loads--
      await nextTick()
      older.reset()
    }
  }
  async function loadMoreMessages() {
    const [lowest] = loadedIds.value
    if (shown.showMore() || lowest === undefined) return
    // Without room for what comes, the oldest that are shown would be gone for a moment.
    const room = 2 * WINDOW_SIZE
    let received = 0
    windowSize.value += room
    try {
      received = (await handler.value.loadPreviousMessages()).length
    } finally {
      // Whoever has gone back to the newest end meanwhile has given up that room.
      windowSize.value = Math.max(WINDOW_SIZE, windowSize.value + received - room)
    }
    if (loadedIds.value[0] === lowest) oldest = lowest
  }
  const older = useOlderMessages(scrollWindow, {
    canLoadMore: () => hasDoneInitialLoad.value && !loads && loadedIds.value[0] !== oldest && shown.canLoadMore(),
    loadMore: loadMoreMessages,
  })
  // A day may have become shorter than the window.
  watch(messages, older.reset, { flush: 'post' })

  const loadError = ref<string | null>(null)
  async function load() {
    const opened = handler.value
    if (opened.hasLoaded) return
    loadError.value = null
    try {
      await withoutPaging(async () => {
        await opened.loadMessages(centerOn.value)
        await nextTick()
        opened.setLoaded()
      })
    } catch (error) {
      logError(error)
      loadError.value = describeError(error)
    }
  }
  const initialization = useInitializationStore()
  // A new session has forgotten every chat. Whoever is led to another message after a failure tries again.
  watch([hasDoneInitialLoad, () => initialization.isInitializing, centerOn], load, { immediate: true })

  return {
    hasDoneInitialLoad,
    loadError,
    loadMoreMessages,
    retryInitialLoad: load,
    loadAround: (target: number) => withoutPaging(() => handler.value.loadMessages(target)),
  }
}
