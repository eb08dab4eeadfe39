import type { Editor } from '@tiptap/core'
import { promiseTimeout } from '@vueuse/core'
import { computed, nextTick, onMounted, ref, shallowRef, toRaw, watch } from 'vue'
import { onBeforeRouteUpdate } from 'vue-router'
import { LARGEST_REQUEST, WINDOW_SIZE } from '#client/model/chat/context.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAlertStore } from '#client/stores/alert.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { describeError } from '#client/util/describeError.ts'
import { logError } from '#client/util/errors.ts'
import type { ChatWindowContext, ChatWindowInput } from '../context.ts'
import { useDeletedNews } from './deletedNews.ts'
import { focusMessage, isOccupied } from './focus.ts'
import { useLeftMessages } from './leftMessages.ts'
import { canLoadMore, messageWindow, nextMissing, withinWindow } from './messageWindow.ts'
import { useNearness } from './nearness.ts'
import { useRereading } from './outages.ts'
import { useReadersPlace } from './readersPlace.ts'
import { useNewestEnd, useOlderMessages, useScrollKeys } from './scrolling.ts'
import { useSelectAll } from './selection.ts'
import { useWritersPlace } from './writersPlace.ts'

/** How long, in milliseconds, what is drawn anew around a message may take its height. */
const SETTLING = 100

/** Decides what a chat window shows, loads it, and keeps the place where the user reads. */
export function useChatWindowContext({ centerOn, handler, scrollWindow }: ChatWindowInput): ChatWindowContext {
  const windowSize = ref(WINDOW_SIZE)
  const loaded = computed(() => handler.value.loadedMessages)
  const loadedIds = computed(() => loaded.value.map(message => toRaw(message).id))
  const assembled = computed(() => handler.value.assembleMessages(loaded.value))
  const state = () => ({
    loadedIds: loadedIds.value,
    assembledCount: assembled.value.length,
    windowSize: windowSize.value,
    target: centerOn.value,
  })
  const window = computed(() => messageWindow(state()))
  const messages = computed(() => {
    const shown = withinWindow(loaded.value, window.value)
    return shown.length === loaded.value.length ? assembled.value : handler.value.assembleMessages(shown)
  })
  const hasDoneInitialLoad = computed(() => handler.value.hasLoaded)

  const { showScrollToButton, showNewMessageButton, scrollToNewest } = useNewestEnd(scrollWindow)
  async function scrollToBottom() {
    windowSize.value = WINDOW_SIZE
    await nextTick()
    scrollToNewest()
  }

  /** The server had nothing older. */
  let isExhausted = false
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
    const { from } = window.value
    // Around a target, all between it and the newest is shown already: such a step alone would show nothing new.
    while (windowSize.value < assembled.value.length && window.value.from === from)
      windowSize.value = Math.min(windowSize.value + WINDOW_SIZE, assembled.value.length)
    if (window.value.from !== from || !loadedIds.value.length) return
    const [lowest] = loadedIds.value
    // Without room for what comes, the oldest that are shown would be gone for a moment.
    const room = 2 * WINDOW_SIZE
    let received = 0
    windowSize.value += room
    try {
      received = (await handler.value.loadPreviousMessages()).length
    } finally {
      windowSize.value += received - room
    }
    isExhausted = loadedIds.value[0] === lowest
  }
  const older = useOlderMessages(scrollWindow, {
    canLoadMore: () => hasDoneInitialLoad.value && !loads && !isExhausted && canLoadMore(state()),
    loadMore: loadMoreMessages,
  })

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
  function reset() {
    windowSize.value = WINDOW_SIZE
    showScrollToButton.value = showNewMessageButton.value = isExhausted = false
    older.reset()
  }

  onMounted(load)
  watch(hasDoneInitialLoad, isLoaded => {
    if (!isLoaded) void load()
  })
  const initialization = useInitializationStore()
  watch(
    () => initialization.isInitializing,
    isInitializing => {
      if (isInitializing) return
      reset()
      void load()
    },
  )
  onBeforeRouteUpdate(async () => {
    reset()
    await nextTick()
    void load()
  })

  const [accountStore, chat] = [useAccountStore(), useChatStore()]
  watch(loaded, async (now, before) => {
    if (!before.length || now.length <= before.length) return
    const [lowest, newest] = [before[0]!, now.at(-1)!]
    if (showScrollToButton.value) {
      // What is being read does not make room for what comes, nor for what was missed. Older ones have room already.
      windowSize.value += now.length - now.findIndex(({ id }) => id === lowest.id) - before.length
      const isNews = newest.id !== before.at(-1)!.id
      if (isNews && newest.accountId !== accountStore.activeAccount?.id) showNewMessageButton.value = true
    }
    await closeGaps()
  })
  async function closeGaps() {
    const missing = handler.value.getMissingMessageIds()
    const isAtEnd = centerOn.value === null && !showScrollToButton.value && chat.editingMessage === null
    if (isAtEnd && missing.length > LARGEST_REQUEST) {
      // So much is only fetched for who reads there.
      handler.value.forgetMessagesBefore(missing.at(-1)! + 1)
      reset()
    } else await handler.value.loadSpecificMessages([...nextMissing(missing, centerOn.value)]).catch(logError)
  }
  // One may be left from before an outage, or from another visit.
  onMounted(closeGaps)
  watch(() => chat.outages, closeGaps)
  // A day may have become shorter than the window.
  watch(messages, older.reset, { flush: 'post' })

  useDeletedNews(handler)
  useLeftMessages(handler)
  useRereading(scrollWindow, loadedIds, handler)
  const place = useReadersPlace(scrollWindow)
  async function centre(target: number) {
    if (!handler.value.getMessage(target)) await withoutPaging(() => handler.value.loadMessages(target))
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
    [centerOn, hasDoneInitialLoad, scrollWindow],
    ([target, isLoaded, isThere]) => {
      if (target === null) place.release()
      else if (isLoaded && isThere) centre(target).catch(logError)
    },
    { immediate: true, flush: 'post' },
  )

  useScrollKeys(scrollWindow)
  const nearness = useNearness(scrollWindow, messages, centerOn)
  useSelectAll(scrollWindow, nearness.followSelection)

  return {
    handler,
    scrollWindow,
    windowSize,
    window,
    messages,
    hasDoneInitialLoad,
    loadError,
    focusedMessage: computed(() => centerOn.value),
    nearness,
    showScrollToButton,
    showNewMessageButton,
    editor: shallowRef<Editor | null>(null),
    writersPlace: useWritersPlace(),
    scrollToBottom,
    loadMoreMessages,
    retryInitialLoad: load,
  }
}
