import { type AnyId, idValue } from '../../util/ids.ts'

/** The kinds of chats that a message can belong to. */
export enum ChatContextType {
  GroupChat = 0,
  PlayChat = 1,
  PostComments = 2,
  TaskComments = 3,
}
export interface MessageContext {
  type: ChatContextType
  groupId: number
}

export const groupChatContext = (groupId: AnyId): MessageContext => ({
  type: ChatContextType.GroupChat,
  groupId: idValue(groupId),
})

/** Number of messages that a chat loads at a time. */
export const MESSAGE_WINDOW_SIZE = 50

/** Returns the key of a group's chat for pending messages, loaded chats and drafts. */
export const groupChatIdentifier = (groupId: AnyId) => `group_${idValue(groupId)}`

/** Returns the key of the draft for the edit of a stored message. */
export const editDraftKey = (chatIdentifier: string, messageId: AnyId) => `${chatIdentifier}_edit_${idValue(messageId)}`
/** Returns the key for the text that the message had when the edit began. */
export const originalTextKey = (chatIdentifier: string, messageId: AnyId) =>
  `${chatIdentifier}_original_${idValue(messageId)}`
/** Returns the ID of the message that a draft edits, or null for other drafts. */
export function editedMessageOf(chatIdentifier: string, key: string) {
  const start = editDraftKey(chatIdentifier, 0).slice(0, -1)
  return key.startsWith(start) ? Number(key.slice(start.length)) : null
}

/** Maximum number of messages in one request. The rest of a larger gap is loaded later. */
export const MAX_MESSAGES_PER_REQUEST = 500
