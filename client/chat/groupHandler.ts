import { computed, toRaw } from 'vue'
import * as P from '#protocol'
import { getRequester } from '../identity/requester.ts'
import { groupChatIdentifier, MAX_MESSAGES_PER_REQUEST } from '../model/chat/context.ts'
import type { Message } from '../model/chat/message.ts'
import type { Group } from '../model/group/group.ts'
import { BoundaryBuilder } from '../requests/boundary.ts'
import { useAlertStore } from '../stores/alert.ts'
import { useChatStore } from '../stores/chat.ts'
import { useGroupStore } from '../stores/group.ts'
import { useGroupChatPermissions } from '../stores/group/permissions.ts'
import { toSecondClock } from '../util/dates.ts'
import { describeError } from '../util/describeError.ts'
import { logError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { useUnsavedEdits } from './unsavedEdits.ts'
import { ChatHandler } from './handler.ts'

const { MessageChange } = P.Chat

/** Handles the chat of one group while a window shows it. */
export class GroupChatHandler extends ChatHandler {
  private readonly opened: Group
  readonly identifier: string
  readonly permissions: ReturnType<typeof useGroupChatPermissions>
  /** Lists of IDs that were already requested. */
  readonly requestedMessages = new Set<string>()
  constructor(group: Group) {
    super()
    this.opened = group
    this.identifier = groupChatIdentifier(group.id)
    this.permissions = useGroupChatPermissions(computed(() => this.group))
  }
  /** The current model of the group, which is replaced when the user leaves and rejoins it. */
  get group(): Group {
    return useGroupStore().getGroup(this.opened.id) ?? this.opened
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
  /** Cached, so that the messages are sorted only once for all callers. */
  private readonly inOrder = computed(() => useGroupStore().getGroupChatMessages(this.group.id))
  get loadedMessages(): Message[] {
    return this.inOrder.value
  }
  getMessage(id: AnyId) {
    return useGroupStore().getMessage(this.group.id, id)
  }
  setLoaded() {
    useChatStore().loadedChats.add(this.identifier)
  }

  /** Loads the newest messages and, if there is a target, those around it. */
  async loadMessages(targetId?: AnyId | null): Promise<number[]> {
    if (!this.group.hasChat) return []
    let ids = await this.request()
    if (!ids.length) ids = await this.loadPreviousMessages()
    if (targetId == null || !ids.length || ids.includes(idValue(targetId))) return ids
    const start = Math.max(0, idValue(targetId) - this.windowSize / 2)
    const end = Math.min(...ids, start + MAX_MESSAGES_PER_REQUEST)
    // The target is a deleted message among those loaded.
    if (start >= end) return ids
    const around = await this.request(BoundaryBuilder.Range(start, end))
    // A long response may lack the target, so request that separately.
    const target = this.getMessage(targetId) ? [] : await this.request(BoundaryBuilder.Random([targetId]))
    return [...new Set([...target, ...around, ...ids])]
  }
  /** Loads the previous messages. Skips any number of deleted ones, down to the first message of the chat. */
  async loadPreviousMessages(): Promise<number[]> {
    const received: number[] = []
    let end = idValue(this.getEarliestMessageId() ?? this.loadedMessages[0]?.id ?? 0)
    while (end > 0) {
      const start = Math.max(0, end - this.windowSize)
      const ids = await this.request(BoundaryBuilder.Range(start, end))
      received.unshift(...ids)
      if (ids.some(id => id < end)) break
      end = start
    }
    return received
  }
  async loadNextMessages(): Promise<number[]> {
    const latest = this.getLatestMessageId()?.value
    return latest === undefined ? [] : this.request(BoundaryBuilder.Range(latest, latest + this.windowSize))
  }
  async loadMessagesSince(id: number | null): Promise<void> {
    await this.loadMessages()
    const [newest, missing] = [this.newestId, [] as number[]]
    if (id === null || newest === null) return
    for (let next = id + 1; next < newest; next++) if (!this.getMessage(next)) missing.push(next)
    while (missing.length) {
      const [first = Infinity] = await this.request(BoundaryBuilder.Random(missing.slice(-MAX_MESSAGES_PER_REQUEST)))
      const before = missing.length
      // The window may already have removed received messages from memory.
      while (missing.length && (missing.at(-1)! >= first || this.getMessage(missing.at(-1)!))) missing.pop()
      if (missing.length === before) return
    }
  }
  async loadSpecificMessages(ids: number[]): Promise<void> {
    const list = ids.join(', ')
    if (!ids.length || this.requestedMessages.has(list)) return
    this.requestedMessages.add(list)
    try {
      await this.request(BoundaryBuilder.Random(ids))
    } catch (error) {
      this.requestedMessages.delete(list)
      throw error
    }
  }
  async reloadMessages(ids: number[]): Promise<void> {
    await this.request(BoundaryBuilder.Random(ids))
  }
  unloadMessagesBefore(id: number) {
    this.requestedMessages.clear()
    useGroupStore().unloadMessagesBefore(this.group.id, id)
  }
  private request(boundary?: P.Data.Boundary) {
    return useGroupStore().requestMessages(this.group.id, boundary)
  }

  async sendMessage(element: P.Display.Element): Promise<void> {
    const { accountId } = getRequester().identity
    const message = new P.Chat.Message({ accountId, element, state: P.Common.State.Active() })
    await useGroupStore().sendMessage(this.group.id, message)
  }
  updateMessage(messageId: AnyId, change: P.Chat.MessageChange) {
    return useGroupStore().updateMessage(this.group.id, messageId, change)
  }
  async addReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void> {
    const time = new P.Reaction.AccountReactionTime(getRequester().identity.accountId, toSecondClock(new Date()))
    await this.react(messageId, reaction, P.Reaction.ReactionChange.Insert(time))
  }
  async removeReaction(messageId: AnyId, reaction: P.Reaction.Reaction): Promise<void> {
    await this.react(messageId, reaction, P.Reaction.ReactionChange.Remove(getRequester().identity.accountId))
  }
  private async react(messageId: AnyId, reaction: P.Reaction.Reaction, change: P.Reaction.ReactionChange) {
    const event = new P.Reaction.ReactionEvent(reaction, change)
    await this.updateMessage(messageId, MessageChange.Reaction(event)).catch(error => showSaveError(error))
  }

  editMessage(messageId: AnyId, element: P.Display.Element) {
    const root = this.getMessage(messageId)?.element.root
    const unsavedEdits = useUnsavedEdits(this.identifier)
    // Store the text until the server responds, since an outage may outlast the page.
    if (root) unsavedEdits.set(messageId, { text: element, original: root })
    this.updateOptimistically(messageId, MessageChange.Element(element), root && MessageChange.Element(root), {
      // The user may have started another edit in the meantime.
      onSaved() {
        const text = unsavedEdits.get(messageId)?.text
        if (text && P.TorvelRuntime.same(text, element)) unsavedEdits.set(messageId, null)
      },
      explain(reason) {
        // If the message was deleted, the composer has taken over the text.
        const text = unsavedEdits.get(messageId)?.text
        if (text && root) unsavedEdits.set(messageId, { text, original: root })
        return `Your text is kept: edit the message again to continue. ${reason}`
      },
    })
  }
  deleteMessage(messageId: AnyId) {
    const { Active, Inactive } = P.Common.State
    // Deleting a message also discards its unsaved edit.
    const unsavedEdits = useUnsavedEdits(this.identifier)
    const unsavedEdit = unsavedEdits.get(messageId)
    unsavedEdits.set(messageId, null)
    this.updateOptimistically(messageId, MessageChange.State(Inactive()), MessageChange.State(Active()), {
      explain(reason) {
        if (unsavedEdit) unsavedEdits.set(messageId, unsavedEdit)
        return reason
      },
    })
  }
  /** Applies a change before the server confirms it, and reverts it if the server refuses. */
  private updateOptimistically(
    messageId: AnyId,
    change: P.Chat.MessageChange,
    undo: P.Chat.MessageChange | undefined,
    { onSaved, explain }: { onSaved?(): void; explain(reason: string): string },
  ) {
    const apply = (to: P.Chat.MessageChange) => useGroupStore().applyMessageEvent(this.group.id, messageId, to)
    apply(change)
    this.updateMessage(messageId, change).then(onSaved, async error => {
      if (undo) apply(undo)
      const explanation = explain(describeError(error))
      // Reverting may also have undone changes by others, and the server may have stored the change although its
      // response was lost.
      await this.reloadMessages([idValue(messageId)]).catch(logError)
      const message = this.getMessage(messageId)
      // If the message was deleted in the meantime, the composer takes over its text and tells the user.
      if (message?.state.isInactive) return
      if (message && change.IsOfKind('Element') && P.TorvelRuntime.same(toRaw(message).element.root, change.value))
        onSaved?.()
      else showSaveError(error, explanation)
    })
  }
}

function showSaveError(error: unknown, explanation = describeError(error)) {
  logError(error)
  useAlertStore().addErrorAlert('Your change was not saved', explanation)
}
