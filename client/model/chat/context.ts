import { type AnyId, idValue } from '../../util/ids.ts'

/** Where a message belongs. */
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

/** How many messages a chat loads at a time. */
export const WINDOW_SIZE = 50

/** Names the group's chat among pending messages, loaded chats and drafts. */
export const groupChatIdentifier = (groupId: AnyId) => `group_${idValue(groupId)}`

/** Names the draft of a stored message's next version. */
export const editIdentifier = (chatIdentifier: string, messageId: AnyId) =>
  `${chatIdentifier}_edit_${idValue(messageId)}`
/** Names what the message said when that version was begun. */
export const originalIdentifier = (chatIdentifier: string, messageId: AnyId) =>
  `${chatIdentifier}_original_${idValue(messageId)}`
/** Null for the drafts of anything else. */
export function editedMessageOf(chatIdentifier: string, key: string) {
  const start = editIdentifier(chatIdentifier, 0).slice(0, -1)
  return key.startsWith(start) ? Number(key.slice(start.length)) : null
}

/** More than this is not asked for at once: the rest of a wide gap comes later. */
export const LARGEST_REQUEST = 500
