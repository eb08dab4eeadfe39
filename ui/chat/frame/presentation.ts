import type { ChatHandler } from '#client/chat/handler.ts'

/** How a chat looks; every part of its frame passes it on. */
export type ChatPresentation = 'default' | 'chat'
export interface ChatFrameProps {
  handler: ChatHandler
  includeMessageField?: boolean
  presentation?: ChatPresentation
}
