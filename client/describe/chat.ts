import type * as P from '#protocol'
import type { Group } from '../model/group/group.ts'
import { unbuilt } from '../unbuilt.ts'
import type { DescribedRoute, EventDescription } from './description.ts'

/** The phrase names the chat in the sentences; without one it is "A chat". */
export const describeChatChange: (
  group: Group,
  change: P.Chat.ChatChange,
  chatPhrase?: string,
  route?: DescribedRoute,
) => Promise<EventDescription> = unbuilt
export const describeMessagesChange: (
  group: Group,
  change: P.Chat.MessagesChange,
  chatPhrase: string,
  route?: DescribedRoute,
) => Promise<EventDescription> = unbuilt
export const describeMessageChange: (
  group: Group,
  change: P.Chat.MessageChange,
  chatPhrase: string,
  messageId: number | null,
  route?: DescribedRoute,
) => Promise<EventDescription> = unbuilt
