import { defineStore } from 'pinia'
import { reactive, ref, watch } from 'vue'
import type * as P from '#protocol'
import { NestedMap } from '../containers/nestedMap.ts'
import type { Message } from '../model/chat/message.ts'
import type { PendingMessage } from '../model/chat/pending.ts'
import { unbuilt } from '../unbuilt.ts'
import { Counter } from '../util/counter.ts'
import { stored } from '../util/stored.ts'

/** Done when the server has accepted the message. */
export type SendMessage = (pendingId: number) => Promise<unknown>

/** What the parts of a chat window share. Chats are named by their identifier. */
export const useChatStore = defineStore('chat', () => {
  const composingMessage = ref(false)
  const editingMessage = ref<number | null>(null)
  const enterToSend = stored('__mir:ets', true)
  const loadedChats = reactive(new Set<string>())
  /** What was typed before the composer was ready. */
  const messageBuffer = ref('')
  const mobileMessageComposerHeight = ref(0)
  /** Sent, and not back from the server yet. */
  const pendingMessages = new NestedMap<string, number, PendingMessage>({ reactive: true })
  const pendingIds = new Counter()

  watch(composingMessage, composing => {
    if (composing) editingMessage.value = null
  })
  watch(editingMessage, editing => {
    if (editing !== null) composingMessage.value = false
  })

  const getPendingMessages = (identifier: string): PendingMessage[] => [
    ...(pendingMessages.getSubMap(identifier)?.values() ?? []),
  ]
  const addPendingMessage: (identifier: string, content: { element: P.Display.Element }, send: SendMessage) => number =
    unbuilt
  const retryPendingMessage: (identifier: string, pendingId: number, send: SendMessage) => Promise<void> = unbuilt
  const removePendingMessage = (identifier: string, pendingId: number) =>
    void pendingMessages.deleteSubValue(identifier, pendingId)
  const checkAndRemovePendingMessage: (identifier: string, message: Message) => void = unbuilt

  function doChatStoreCleanup() {
    composingMessage.value = false
    editingMessage.value = null
    messageBuffer.value = ''
  }
  function $reset() {
    doChatStoreCleanup()
    mobileMessageComposerHeight.value = 0
    loadedChats.clear()
    pendingMessages.clear()
    pendingIds.reset()
  }
  return {
    composingMessage,
    editingMessage,
    enterToSend,
    loadedChats,
    messageBuffer,
    mobileMessageComposerHeight,
    pendingMessages,
    getPendingMessages,
    addPendingMessage,
    retryPendingMessage,
    removePendingMessage,
    checkAndRemovePendingMessage,
    doChatStoreCleanup,
    $reset,
  }
})
