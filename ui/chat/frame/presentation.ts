import type { ChatHandler } from '#client/chat/handler.ts'

/** Visual style of a chat, passed down by every component of its frame. */
export type ChatPresentation = 'default' | 'chat'
export interface ChatFrameProps {
  handler: ChatHandler
  includeMessageField?: boolean
  presentation?: ChatPresentation
}
