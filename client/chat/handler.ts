import { toRaw } from 'vue'
import type * as P from '#protocol'
import { WINDOW_SIZE } from '../model/chat/context.ts'
import type { ChatMessageBase, Message } from '../model/chat/message.ts'
import type { PendingMessage } from '../model/chat/pending.ts'
import type { Group } from '../model/group/group.ts'
import { useChatStore } from '../stores/chat.ts'
import type { AnyId } from '../util/ids.ts'

/** What a chat window needs of the conversation that it shows. */
export abstract class ChatHandler {
  static WindowSize = WINDOW_SIZE
  readonly windowSize = ChatHandler.WindowSize
  abstract readonly identifier: string
  /** The messages in every state, ordered by id. */
  abstract readonly loadedMessages: Message[]
  abstract readonly canSendMessages: boolean
  abstract readonly canEditMessages: boolean
  abstract readonly hasLoaded: boolean
  /** The group whose members can be mentioned. */
  abstract readonly mentionContext: Group | null

  get messages() {
    return this.assembleMessages()
  }
  /** The active ones and those on their way, in the order in which they were written. */
  assembleMessages(list: Message[] = this.loadedMessages): ChatMessageBase[] {
    return [...list, ...this.getPendingMessages()]
      .filter(({ state }) => state.isActive)
      .sort((a, b) => toRaw(a).created.getTime() - toRaw(b).created.getTime())
  }
  getPendingMessages(): PendingMessage[] {
    return useChatStore().getPendingMessages(this.identifier)
  }
  getEarliestMessageId(): P.Id.MessageId | null {
    return this.loadedMessages.find(({ state }) => state.isActive)?.torvelId ?? null
  }
  getLatestMessageId(): P.Id.MessageId | null {
    return this.loadedMessages.findLast(({ state }) => state.isActive)?.torvelId ?? null
  }
  /** In every state; below 0 in an empty chat, and null before a chat is loaded. */
  get newestId(): number | null {
    return this.loadedMessages.at(-1)?.id ?? (this.hasLoaded ? -1 : null)
  }
  /** When the newest message was created, by the server's clock. */
  get newestTime(): Date | null {
    return this.loadedMessages.at(-1)?.created ?? null
  }
  /** The gaps between the loaded messages. */
  getMissingMessageIds(): number[] {
    const missing: number[] = []
    let next: number | undefined
    for (const { id } of this.loadedMessages) {
      for (next ??= id; next < id; next++) missing.push(next)
      next = id + 1
    }
    return missing
  }

  /** The server may have a message, and only its answer was lost: then it is among those that came since. */
  async hasArrived({ identifier, writtenAfter }: PendingMessage): Promise<boolean> {
    await this.loadMessagesSince(writtenAfter)
    for (const message of this.loadedMessages) useChatStore().checkAndRemovePendingMessage(this.identifier, message)
    return !useChatStore().pendingMessages.hasSubValue(this.identifier, identifier)
  }
  /** Takes up the messages that other windows could not send before they were closed. */
  takeUpPendingMessages(): Promise<void> {
    const find = (message: PendingMessage) => this.hasArrived(message)
    return useChatStore().takeUpPendingMessages(this.identifier, this.newestTime, find)
  }

  /** In any state. */
  abstract getMessage(id: AnyId): Message | null
  abstract setLoaded(): void
  abstract loadMessages(targetId?: AnyId | null): Promise<number[]>
  abstract loadPreviousMessages(): Promise<number[]>
  abstract loadNextMessages(): Promise<number[]>
  /** Everything after a message, up to the newest and without a gap; without an id only the newest. */
  abstract loadMessagesSince(id: number | null): Promise<void>
  abstract loadSpecificMessages(ids: number[]): Promise<void>
  /** Reads messages that are held already. */
  abstract reloadMessages(ids: number[]): Promise<void>
  /** Keeps only a message and those after it: the others are loaded again when they are wanted. */
  abstract forgetMessagesBefore(id: number): void
  abstract sendMessage(element: P.Display.Element): Promise<void>
  abstract updateMessage(messageId: AnyId, change: P.Chat.MessageChange): Promise<void>
  abstract addReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void>
  abstract removeReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void>
  abstract editMessage(messageId: AnyId, element: P.Display.Element): void
  abstract deleteMessage(messageId: AnyId): void
}
