import { computed, nextTick, ref, watch } from 'vue'
import { MESSAGE_WINDOW_SIZE } from '#client/model/chat/context.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { describeError } from '#client/util/describeError.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowInput } from '../context.ts'
import { useOlderMessages } from './scrolling.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/** Loads the newest messages of a chat, those around a linked message and, page by page, older ones. */
export function useMessageLoading({ centerOn, handler, scrollWindow }: ChatWindowInput, shown: MessageWindow) {
  const { windowSize, messages, loadedIds } = shown
  const hasDoneInitialLoad = computed(() => handler.value.hasLoaded)

  /** ID of the oldest message on the server; null until it's known. */
  let oldest: number | null = null
  /**
   * Number of pending requests for the first messages or those around a linked one. No older page is requested
   * meanwhile.
   */
  let loads = 0
  async function withoutPaging(load: () => Promise<unknown>) {
    loads++
    try {
      await load()
    } finally {
      loads--
      await nextTick()
      older.loadIfNeeded()
    }
  }
  async function loadMoreMessages() {
    const [lowest] = loadedIds.value
    if (shown.showMore() || lowest === undefined) return
    // Enlarge the window first: otherwise, the oldest shown messages would disappear for a moment.
    const room = 2 * MESSAGE_WINDOW_SIZE
    let received = 0
    windowSize.value += room
    try {
      received = (await handler.value.loadPreviousMessages()).length
    } finally {
      // The window may have been reset meanwhile, if the user has returned to the newest end.
      windowSize.value = Math.max(MESSAGE_WINDOW_SIZE, windowSize.value + received - room)
    }
    if (loadedIds.value[0] === lowest) oldest = lowest
  }
  const older = useOlderMessages(scrollWindow, {
    canLoadMore: () => hasDoneInitialLoad.value && !loads && loadedIds.value[0] !== oldest && shown.canLoadMore(),
    loadMore: loadMoreMessages,
  })
  // The content may have become shorter than the window.
  watch(messages, older.loadIfNeeded, { flush: 'post' })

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
  // Load again in a new session, which starts without messages, and when the user follows a link after a failure.
  watch([hasDoneInitialLoad, () => initialization.isInitializing, centerOn], load, { immediate: true })

  return {
    hasDoneInitialLoad,
    loadError,
    loadMoreMessages,
    retryInitialLoad: load,
    loadAround: (target: number) => withoutPaging(() => handler.value.loadMessages(target)),
  }
}
