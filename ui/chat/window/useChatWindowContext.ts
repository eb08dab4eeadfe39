import { unbuilt } from '../../unbuilt.ts'
import type { ChatWindowContext, ChatWindowInput } from '../context.ts'

/** Decides what a chat window shows, loads it, and keeps the place where the user reads. */
export const useChatWindowContext: (input: ChatWindowInput) => ChatWindowContext = unbuilt
