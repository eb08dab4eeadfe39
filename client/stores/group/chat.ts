import * as P from '#protocol'
import { NestedMap } from '../../containers/nestedMap.ts'
import { getRequester } from '../../identity/requester.ts'
import { assertIsQualifiedChat, Chat } from '../../model/chat/chat.ts'
import { groupChatContext, groupChatIdentifier, MESSAGE_WINDOW_SIZE } from '../../model/chat/context.ts'
import { assertIsQualifiedMessage, Message } from '../../model/chat/message.ts'
import { updateInPlace } from '../../model/updateInPlace.ts'
import { BoundaryBuilder } from '../../requests/boundary.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { useChatStore } from '../chat.ts'
import { entityStore } from '../entityStore.ts'
import { read, sendWithRetry } from '../../requests/retry.ts'

const { MessageChange } = P.Chat

/** Number of recently opened chats whose newest messages stay in memory. */
const KEPT_CHATS = 30

export const groupIdOf = (id: AnyId) => new P.Id.GroupId(idValue(id))

/** The part of the group store that holds chats and their messages. */
export function groupChatStorePart() {
  const { map: chats, ops } = entityStore('Chat', { check: assertIsQualifiedChat, model: Chat, create: 'store' })
  const { getChat, setChat, applyChatChange } = ops
  /** Keyed by group ID, then by message ID. */
  const messages = new NestedMap<number, number, Message>({ reactive: true })

  const getMessage = (groupId: AnyId, messageId: AnyId) => messages.get(idValue(groupId), idValue(messageId))
  /** Returns the loaded messages, sorted by ID. */
  const getGroupChatMessages = (groupId: AnyId): Message[] =>
    [...messages.getSubMap(idValue(groupId), true)].sort(([a], [b]) => a - b).map(([, message]) => message)

  /** Stores or updates a message. A new one may be the stored version of a pending message, which is then removed. */
  function setMessage(groupId: AnyId, record: P.Chat.Message): Message {
    assertIsQualifiedMessage(record)
    const group = idValue(groupId)
    const target = new P.Id.GroupMessageId(groupIdOf(group), record.id)
    const message = new Message(record, P.Attachment.AttachmentTarget.GroupMessageId(target), groupChatContext(group))
    const held = getMessage(group, message.id)
    if (held) return updateInPlace(held, message)
    useChatStore().checkAndRemovePendingMessage(groupChatIdentifier(group), message)
    messages.set(group, message.id, message)
    return getMessage(group, message.id)!
  }

  function applyChatEvent(groupId: AnyId, { chatId, change }: P.Chat.ChatEvent) {
    const written = change.IsOfKind('Messages') ? change.value : null
    if (written?.IsOfKind('Message')) applyMessageEvent(groupId, written.value.messageId, written.value.change)
    else applyChatChange(chatId, change)
  }
  function applyMessageEvent(groupId: AnyId, messageId: AnyId, change: P.Chat.MessageChange) {
    if (change.IsOfKind('Create')) {
      setMessage(groupId, change.value)
      if (idValue(groupId) !== openChat) trimChat(idValue(groupId))
    } else getMessage(groupId, messageId)?.applyChange(change)
  }

  /**
   * Requests messages, by default the newest 50, and returns the IDs of the active ones. The server returns only the
   * latest ones if the messages are very long.
   */
  async function requestMessages(
    groupId: AnyId,
    boundary: P.Data.Boundary = BoundaryBuilder.Last(MESSAGE_WINDOW_SIZE),
  ): Promise<number[]> {
    const input = { groupId: groupIdOf(groupId), boundary, requester: getRequester() }
    const { values } = await read(P.GroupGetMessages, new P.Group.GetMessagesInput(input))
    return values
      .map(record => setMessage(groupId, record))
      .filter(({ state }) => state.isActive)
      .map(({ id }) => id)
  }
  async function send(
    groupId: AnyId,
    change: P.Chat.MessageChange,
    messageId?: AnyId,
    requester: P.Auth.Requester = getRequester(),
  ) {
    const input = new P.Group.ChangeMessageInput({
      groupId: groupIdOf(groupId),
      change,
      messageId: messageId === undefined ? undefined : new P.Id.MessageId(idValue(messageId)),
      requester,
    })
    const event = await P.GroupChangeMessage(input)
    if (event.change?.IsOfKind('Chat')) applyChatEvent(groupId, event.change.value)
  }
  const sendMessage = (groupId: AnyId, message: P.Chat.Message): Promise<void> =>
    send(groupId, MessageChange.Create(message), 0)
  async function createMessage(groupId: AnyId, element: P.Display.Element): Promise<void> {
    const { accountId } = getRequester().identity
    await send(groupId, MessageChange.Create(new P.Chat.Message({ accountId, element })))
  }
  /** Sends a change of a message. Retries keep the requester, even if another profile is active by then. */
  async function updateMessage(groupId: AnyId, messageId: AnyId, change: P.Chat.MessageChange): Promise<void> {
    const requester = getRequester()
    await sendWithRetry(() => send(groupId, change, messageId, requester))
  }

  /** Removes a chat's messages from memory, except unsent ones. */
  function unloadChat(groupId: number) {
    messages.delete(groupId)
    useChatStore().loadedChats.delete(groupChatIdentifier(groupId))
  }
  function unloadMessagesBefore(groupId: AnyId, messageId: number) {
    const held = messages.getSubMap(idValue(groupId), true)
    for (const id of [...held.keys()]) if (id < messageId) held.delete(id)
  }

  let openChat: number | null = null
  /** Group IDs of the opened chats, latest last. */
  const openedChats = new Set<number>()
  /**
   * Records which chat is open, and frees memory: other recent chats keep only their newest messages, older ones keep
   * none.
   */
  function markChatOpened(groupId: AnyId) {
    openChat = idValue(groupId)
    openedChats.delete(openChat)
    openedChats.add(openChat)
    const kept = new Set([...openedChats].slice(-KEPT_CHATS))
    for (const [id] of messages.entries())
      if (!kept.has(id)) unloadChat(id)
      else if (id !== openChat) trimChat(id)
  }
  /**
   * Removes all but the newest messages, once there are two windows of them. Doing so for each new message would sort a
   * busy chat every time.
   */
  function trimChat(groupId: number) {
    if (messages.getSubMap(groupId, true).size < 2 * MESSAGE_WINDOW_SIZE) return
    const [first] = getGroupChatMessages(groupId)
      .filter(({ state }) => state.isActive)
      .slice(-MESSAGE_WINDOW_SIZE)
    if (first) unloadMessagesBefore(groupId, first.id)
  }

  function $reset() {
    chats.clear()
    messages.clear()
    openedChats.clear()
    openChat = null
  }
  const operations = {
    chats,
    messages,
    getChat,
    getMessage,
    getGroupChatMessages,
    applyChatEvent,
    applyMessageEvent,
    requestMessages,
    sendMessage,
    createMessage,
    updateMessage,
    unloadChat,
    unloadMessagesBefore,
    markChatOpened,
  }
  return { operations, setChat, setMessage, $reset }
}
