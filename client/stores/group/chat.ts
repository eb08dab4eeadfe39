import { reactive } from 'vue'
import type * as P from '#protocol'
import { NestedMap } from '../../containers/nestedMap.ts'
import type { Chat } from '../../model/chat/chat.ts'
import type { Message } from '../../model/chat/message.ts'
import { unbuilt } from '../../unbuilt.ts'
import { type AnyId, idValue } from '../../util/ids.ts'

/** The part of the group store that holds the groups' chats and their messages. */
export function groupChatStorePart() {
  const chats = reactive(new Map<number, Chat>()) as Map<number, Chat>
  /** By the group's id, then by the message's. */
  const messages = new NestedMap<number, number, Message>({ reactive: true })

  const getChat = (chatId: AnyId) => chats.get(idValue(chatId)) ?? null
  const getMessage = (groupId: AnyId, messageId: AnyId) => messages.get(idValue(groupId), idValue(messageId))
  const getGroupChatMessages: (groupId: AnyId) => Message[] = unbuilt

  const setChat: (record: P.Chat.Chat) => Chat = unbuilt
  const setMessage: (groupId: AnyId, record: P.Chat.Message) => Message = unbuilt
  const applyChatEvent: (groupId: AnyId, event: P.Chat.ChatEvent) => void = unbuilt
  const applyMessageEvent: (groupId: AnyId, messageId: AnyId, change: P.Chat.MessageChange) => void = unbuilt

  /** Gives the ids of the active ones; without a boundary it asks for the newest 50. */
  const requestMessages: (groupId: AnyId, boundary?: P.Data.Boundary) => Promise<number[]> = unbuilt
  const sendMessage: (groupId: AnyId, message: P.Chat.Message) => Promise<void> = unbuilt
  const createMessage: (groupId: AnyId, element: P.Display.Element) => Promise<void> = unbuilt
  const updateMessage: (groupId: AnyId, messageId: AnyId, change: P.Chat.MessageChange) => Promise<void> = unbuilt

  function $reset() {
    chats.clear()
    messages.clear()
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
  }
  return { operations, setChat, setMessage, $reset }
}
