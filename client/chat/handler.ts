import type * as P from '#protocol'
import type { ChatMessageBase, Message } from '../model/chat/message.ts'
import type { PendingMessage } from '../model/chat/pending.ts'
import type { Group } from '../model/group/group.ts'
import { useChatStore } from '../stores/chat.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'

/** What a chat window needs of the conversation that it shows. */
export abstract class ChatHandler {
  static WindowSize = 50
  readonly windowSize = ChatHandler.WindowSize
  abstract readonly identifier: string
  /** In every state, by their ids. */
  abstract readonly loadedMessages: Message[]
  abstract readonly canSendMessages: boolean
  abstract readonly canEditMessages: boolean
  abstract readonly hasLoaded: boolean
  /** The group whose members can be mentioned. */
  abstract readonly mentionContext: Group | null

  get messages() {
    return this.assembleMessages()
  }
  assembleMessages(_list: Message[] = this.loadedMessages): ChatMessageBase[] {
    return unbuilt()
  }
  getPendingMessages(): PendingMessage[] {
    return useChatStore().getPendingMessages(this.identifier)
  }
  getEarliestMessageId(): P.Id.MessageId | null {
    return unbuilt()
  }
  getLatestMessageId(): P.Id.MessageId | null {
    return unbuilt()
  }
  getMessage(_id: AnyId): Message | null {
    return unbuilt()
  }
  getMissingMessageIds(): number[] {
    return unbuilt()
  }

  abstract setLoaded(): void
  abstract loadMessages(targetId?: AnyId | null): Promise<number[]>
  abstract loadPreviousMessages(): Promise<number[]>
  abstract loadNextMessages(): Promise<number[]>
  abstract loadSpecificMessages(ids: number[]): Promise<void>
  abstract sendMessage(element: P.Display.Element): Promise<void>
  abstract updateMessage(messageId: AnyId, change: P.Chat.MessageChange): Promise<void>
  abstract addReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void>
  abstract removeReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void>
  abstract editMessage(messageId: AnyId, element: P.Display.Element): void
  abstract deleteMessage(messageId: AnyId): void
}
