import type * as P from '#protocol'
import { groupChatIdentifier } from '../model/chat/context.ts'
import type { Message } from '../model/chat/message.ts'
import type { Group } from '../model/group/group.ts'
import { useChatStore } from '../stores/chat.ts'
import { useGroupStore } from '../stores/group.ts'
import { useGroupChatPermissions } from '../stores/groupPermissions.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { ChatHandler } from './handler.ts'

/** The chat of one group, for as long as a window shows it. */
export class GroupChatHandler extends ChatHandler {
  readonly group: Group
  readonly identifier: string
  readonly permissions: ReturnType<typeof useGroupChatPermissions>
  /** Lists of ids that were asked for already. */
  readonly requestedMessages = new Set<string>()
  constructor(group: Group) {
    super()
    this.group = group
    this.identifier = groupChatIdentifier(group.id)
    this.permissions = useGroupChatPermissions(group)
  }
  get canSendMessages() {
    return this.permissions.canCreateMessages.value
  }
  get canEditMessages() {
    return this.permissions.canEditMessages.value
  }
  get hasLoaded() {
    return useChatStore().loadedChats.has(this.identifier)
  }
  get mentionContext() {
    return this.group
  }
  get loadedMessages(): Message[] {
    return useGroupStore().getGroupChatMessages(this.group.id)
  }
  setLoaded() {
    useChatStore().loadedChats.add(this.identifier)
  }
  async loadMessages(_targetId?: AnyId | null): Promise<number[]> {
    return unbuilt()
  }
  async loadPreviousMessages(): Promise<number[]> {
    return unbuilt()
  }
  async loadNextMessages(): Promise<number[]> {
    return unbuilt()
  }
  async loadSpecificMessages(_ids: number[]): Promise<void> {
    unbuilt()
  }
  async sendMessage(_element: P.Display.Element): Promise<void> {
    unbuilt()
  }
  updateMessage(messageId: AnyId, change: P.Chat.MessageChange) {
    return useGroupStore().updateMessage(this.group.id, messageId, change)
  }
  async addReaction(_messageId: AnyId, _reaction: P.Reaction.Reaction): Promise<void> {
    unbuilt()
  }
  async removeReaction(_messageId: AnyId, _reaction: P.Reaction.Reaction): Promise<void> {
    unbuilt()
  }
  editMessage(_messageId: AnyId, _element: P.Display.Element): void {
    unbuilt()
  }
  deleteMessage(_messageId: AnyId): void {
    unbuilt()
  }
}
