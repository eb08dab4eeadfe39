import { defineStore } from 'pinia'
import { reactive, ref, watch } from 'vue'
import { NestedMap } from '../containers/nestedMap.ts'
import type { Message } from '../model/chat/message.ts'
import { classifySendError, PendingMessage, type PendingMessageFields } from '../model/chat/pending.ts'
import { Counter } from '../util/counter.ts'
import { describeError } from '../util/describeError.ts'
import { LocatedError, logError, UserFacingError } from '../util/errors.ts'
import { useStoredValue } from '../util/stored.ts'
import { useAccountStore } from './account.ts'
import { registerReset } from './resetStores.ts'
import { deleteUnsent, storeUnsent, takeOverUnsent } from './unsentMessages.ts'

/** Resolves when the server has accepted the message. */
type SendMessage = (pendingId: number) => Promise<unknown>
type FindMessage = (message: PendingMessage) => Promise<boolean>
type NewMessage = Omit<PendingMessageFields, 'accountId' | 'created'>

/** State shared by the components of a chat window. Chats are keyed by their identifier. */
export const useChatStore = defineStore('chat', () => {
  const composingMessage = ref(false)
  const editingMessage = ref<number | null>(null)
  const enterToSend = useStoredValue('__mir:ets', true)
  const loadedChats = reactive(new Set<string>())
  /** Text typed before the composer was ready. */
  const messageBuffer = ref('')
  const mobileMessageComposerHeight = ref(0)
  /** Number of outages so far. Loaded messages may have changed during each of them. */
  const outages = ref(0)
  /** Messages that the server hasn't returned yet, keyed by chat identifier, then by pending ID. */
  const pendingMessages = new NestedMap<string, number, PendingMessage>({ reactive: true })
  const pendingIds = new Counter()

  watch(composingMessage, composing => {
    if (composing) editingMessage.value = null
  })
  watch(editingMessage, editing => {
    if (editing !== null) composingMessage.value = false
  })

  const allPending = (identifier: string) => [...(pendingMessages.getSubMap(identifier)?.values() ?? [])]
  /**
   * Returns the pending messages of the active profile. Those of other profiles show again when the user switches back.
   */
  const getPendingMessages = (identifier: string): PendingMessage[] =>
    allPending(identifier).filter(
      ({ accountId, isHiddenWhilePending }) => !isHiddenWhilePending && accountId === useAccountStore().activeAccountId,
    )

  /** Sends a message. It stays pending until it arrives from the server or is removed, even if sending fails. */
  async function sendPending(identifier: string, message: PendingMessage, send: SendMessage) {
    const id = message.identifier
    message.failure = null
    // Move the message to the end, since equal messages are matched in the order in which they were sent.
    pendingMessages.deleteSubValue(identifier, id)
    const pending = insertPending(identifier, message)
    try {
      await send(id)
    } catch (error) {
      console.error(error)
      pending.setError(describeError(error), classifySendError(error))
      if (pendingMessages.hasSubValue(identifier, id)) persistPending(identifier, pending)
    }
  }
  function insertPending(identifier: string, message: PendingMessage) {
    pendingMessages.set(identifier, message.identifier, message)
    const pending = pendingMessages.get(identifier, message.identifier)!
    persistPending(identifier, pending)
    return pending
  }
  function persistPending(identifier: string, pending: PendingMessage) {
    storeUnsent(identifier, pending).then(() => (pending.isOnDisk = true), logError)
  }
  function addPendingMessage(identifier: string, content: NewMessage, send: SendMessage): number {
    const accountId = useAccountStore().activeAccount?.torvelId
    if (!accountId) throw new LocatedError('Chat/addPendingMessage', 'No active account.')
    const id = pendingIds.next()
    void sendPending(identifier, new PendingMessage(id, { ...content, accountId, created: new Date() }), send)
    return id
  }
  async function retryPendingMessage(identifier: string, pendingId: number, send: SendMessage): Promise<void> {
    const pending = getPendingMessages(identifier).find(message => message.identifier === pendingId)
    if (!pending) throw new LocatedError('Chat/retryPendingMessage', 'Message not found.')
    await sendPending(identifier, pending, send)
  }
  function removePendingMessage(identifier: string, pendingId: number) {
    const pending = pendingMessages.get(identifier, pendingId)
    if (!pending) return
    pendingMessages.deleteSubValue(identifier, pendingId)
    void deleteUnsent(pending.key)
  }
  /**
   * Removes the pending message that equals a message from the server. Prefers one that is being sent to one that
   * failed. Other equal ones can then only match newer messages. If none is equal, but the new message is formatted,
   * hides a formatted one that is being sent; it shows again if sending fails.
   */
  function checkAndRemovePendingMessage(identifier: string, message: Message) {
    const matching = allPending(identifier).filter(pending => pending.matchesResolvedMessage(message))
    const copies = matching.filter(({ element }) => element.equals(message.element))
    const resolved = copies.find(({ failure }) => failure === null) ?? copies[0]
    if (!resolved) {
      const alike = matching.find(({ isHiddenWhilePending }) => !isHiddenWhilePending)
      if (alike) alike.isHiddenWhilePending = true
      return
    }
    removePendingMessage(identifier, resolved.identifier)
    for (const other of copies) {
      if (other === resolved) continue
      other.writtenAfter = message.id
      persistPending(identifier, other)
    }
  }
  /**
   * Takes over the unsent messages of closed windows. Places them after the newest message, where their author sees
   * them. `find` checks whether the server has a message.
   */
  const takeOverPendingMessages = (identifier: string, newest: Date | null, find: FindMessage) =>
    takeOverUnsent(identifier, fields => {
      const message = new PendingMessage(pendingIds.next(), { ...fields, earliestDate: newest })
      async function confirm() {
        if (!(await find(message)))
          throw new UserFacingError('This message was not sent because its window was closed.')
      }
      if (message.mayBeStored) void sendPending(identifier, message, confirm)
      else insertPending(identifier, message)
    })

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
    outages,
    pendingMessages,
    getPendingMessages,
    addPendingMessage,
    retryPendingMessage,
    removePendingMessage,
    checkAndRemovePendingMessage,
    takeOverPendingMessages,
    doChatStoreCleanup,
    $reset,
  }
})

registerReset('newSession', useChatStore)
