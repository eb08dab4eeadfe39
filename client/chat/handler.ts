import { toRaw } from 'vue'
import type * as P from '#protocol'
import { MESSAGE_WINDOW_SIZE } from '../model/chat/context.ts'
import type { ChatMessageBase, Message } from '../model/chat/message.ts'
import type { PendingMessage } from '../model/chat/pending.ts'
import type { Group } from '../model/group/group.ts'
import { useChatStore } from '../stores/chat.ts'
import type { AnyId } from '../util/ids.ts'

/** Gives a chat window access to its conversation. */
export abstract class ChatHandler {
  static WindowSize = MESSAGE_WINDOW_SIZE
  readonly windowSize = ChatHandler.WindowSize
  abstract readonly identifier: string
  /** Messages in any state, sorted by ID. */
  abstract readonly loadedMessages: Message[]
  abstract readonly canSendMessages: boolean
  abstract readonly canEditMessages: boolean
  abstract readonly hasLoaded: boolean
  /** The group whose members can be mentioned. */
  abstract readonly mentionContext: Group | null

  get messages() {
    return this.assembleMessages()
  }
  /** Returns active and pending messages, sorted by creation time. */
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
  /** ID of the newest message in any state; -1 in an empty chat, and null before the chat is loaded. */
  get newestId(): number | null {
    return this.loadedMessages.at(-1)?.id ?? (this.hasLoaded ? -1 : null)
  }
  /** Creation time of the newest message, by the server's clock. */
  get newestTime(): Date | null {
    return this.loadedMessages.at(-1)?.created ?? null
  }
  /** Returns the IDs that are missing between the loaded messages. */
  getMissingMessageIds(): number[] {
    const missing: number[] = []
    let next: number | undefined
    for (const { id } of this.loadedMessages) {
      for (next ??= id; next < id; next++) missing.push(next)
      next = id + 1
    }
    return missing
  }

  /** Whether the server has a pending message whose response was lost. Loads all newer messages to find it. */
  async checkIfStored({ identifier, writtenAfter }: PendingMessage): Promise<boolean> {
    await this.loadMessagesSince(writtenAfter)
    for (const message of this.loadedMessages) useChatStore().checkAndRemovePendingMessage(this.identifier, message)
    return !useChatStore().pendingMessages.hasSubValue(this.identifier, identifier)
  }
  /** Takes over messages that other windows couldn't send before they were closed. */
  takeOverPendingMessages(): Promise<void> {
    const find = (message: PendingMessage) => this.checkIfStored(message)
    return useChatStore().takeOverPendingMessages(this.identifier, this.newestTime, find)
  }

  /** Returns a loaded message in any state. */
  abstract getMessage(id: AnyId): Message | null
  abstract setLoaded(): void
  abstract loadMessages(targetId?: AnyId | null): Promise<number[]>
  abstract loadPreviousMessages(): Promise<number[]>
  abstract loadNextMessages(): Promise<number[]>
  /** Loads all messages after the given one, without gaps; without an ID, only the newest. */
  abstract loadMessagesSince(id: number | null): Promise<void>
  abstract loadSpecificMessages(ids: number[]): Promise<void>
  /** Reloads messages that are already loaded. */
  abstract reloadMessages(ids: number[]): Promise<void>
  /** Removes the messages before the given one from memory. They load again when they are needed. */
  abstract unloadMessagesBefore(id: number): void
  abstract sendMessage(element: P.Display.Element): Promise<void>
  abstract updateMessage(messageId: AnyId, change: P.Chat.MessageChange): Promise<void>
  abstract addReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void>
  abstract removeReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void>
  abstract editMessage(messageId: AnyId, element: P.Display.Element): void
  abstract deleteMessage(messageId: AnyId): void
}
