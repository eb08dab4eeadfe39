import * as P from '#protocol'
import { broadcastGroupChange, groupAudience } from '../people/audience.ts'
import { nextRow, rowsInBoundary } from '../boundary.ts'
import { refuse } from '../refusal.ts'
import { requirePermission, groupOfCall, hasJoined, permissionFor } from '../people/rights.ts'
import { checkTexts, emptyText, mentionedAccounts } from '../texts.ts'
import { groupEvent } from './events.ts'
import type { Call, Handlers } from './handler.ts'

const { ChatChange, ChatEvent, MessageChange, MessageEvent, MessagesChange } = P.Chat
const { AccountReactionTime, ReactionChange, ReactionEvent } = P.Reaction

export const messageCalls = {
  GroupChangeMessage({ groupId, messageId, postId, change }, call) {
    const group = groupOfCall(call, groupId)
    if (postId) throw refuse.notFound('No such post')
    if (!change) throw refuse.usage('The change is missing')
    checkTexts(change)
    if (change.IsOfKind('Create')) return createMessage(call, group, change.value)

    const message = messageId && call.data.messages.get([group.id!.value, messageId.value])
    if (!message) throw refuse.notFound('No such message')
    const wasDeleted = isDeleted(message)
    const applied = messageChange(group, messageId, applyChange(call, group, message, change))
    const isChanged = call.data.messages.update([group.id!.value, messageId.value], message)
    if (wasDeleted && !isDeleted(message)) sendRestoredText(call, group, message)
    return isChanged ? broadcastGroupChange(call, group, applied) : groupEvent(call, group.id!.value, applied)
  },

  GroupGetMessages({ groupId, postId, boundary }, call) {
    const group = groupOfCall(call, groupId)
    if (postId) throw refuse.notFound('No such post')
    if (!boundary) throw refuse.usage('The range of messages is missing')
    const { accountId } = call.caller()
    const messages = rowsInBoundary(call.data.messages, group.id!.value, boundary)
    for (const message of messages)
      if (isDeleted(message) && message.accountId?.value !== accountId) message.element = emptyText()
    return new P.Chat.Messages(messages)
  },
} satisfies Partial<Handlers>

const isDeleted = ({ state }: P.Chat.Message) => !!state?.IsOfKind('Inactive')

function createMessage(call: Call, group: P.Group.Group, { element }: P.Chat.Message) {
  const { accountId } = call.caller()
  requirePermission(group, accountId, permissionFor.write)
  if (!element) throw refuse.usage('A message needs a text')
  const id = new P.Id.MessageId(nextRow(call.data.messages, group.id!.value))
  const before = call.data.messages.get([group.id!.value, id.value - 1])?.created
  const message = new P.Chat.Message({
    id,
    accountId: new P.Id.AccountId(accountId),
    // Chats are sorted by this time, so it must not decrease when the clock is set back.
    created: before && before.value > call.now.value ? before : call.now,
    element,
    state: P.Common.State.Active(),
  })
  call.data.messages.put([group.id!.value, id.value], message)
  const concerned = mentionedAccounts(element).filter(account => hasJoined(group, account))
  return broadcastGroupChange(call, group, messageChange(group, id, MessageChange.Create(message)), concerned)
}

/** Applies a change to the message and returns the change to send to the group. */
function applyChange(call: Call, group: P.Group.Group, message: P.Chat.Message, change: P.Chat.MessageChange) {
  const accountId = new P.Id.AccountId(call.caller().accountId)
  if (change.IsOfKind('Reaction')) {
    requirePermission(group, accountId.value, permissionFor.write)
    return MessageChange.Reaction(react(message, change.value, accountId, call.now))
  }
  const isAuthor = message.accountId?.value === accountId.value && hasJoined(group, accountId.value)
  if (!isAuthor) requirePermission(group, accountId.value, permissionFor.changeMessagesOfOthers)
  if (change.IsOfKind('State')) changeState(call, group, message, change.value)
  else if (change.IsOfKind('Element')) {
    if (isDeleted(message)) throw refuse.withUserMessage('This message has been deleted.')
    // Saving the same text again isn't an edit.
    if (P.TorvelRuntime.same(message.element, change.value)) return change
    message.element = change.value
    message.edits ??= new P.Common.Edits()
    message.edits.add(new P.Common.Edit({ accountId, created: call.now }))
  } else throw refuse.usage('Messages do not support this change')
  return change
}

/**
 * Deletes or restores a message. A message that somebody else deleted can be restored only by members who may change
 * the messages of others.
 */
function changeState({ caller, data }: Call, group: P.Group.Group, message: P.Chat.Message, state: P.Common.State) {
  const { accountId } = caller()
  const key: [number, number] = [group.id!.value, message.id!.value]
  if (state.IsOfKind('Inactive')) {
    if (message.accountId?.value !== accountId) data.messageDeletedBy.put(key, accountId)
  } else if (data.messageDeletedBy.get(key)) {
    requirePermission(group, accountId, permissionFor.changeMessagesOfOthers)
    data.messageDeletedBy.remove(key)
  }
  message.state = state
}

/** Sends the text of a restored message, since clients that loaded it while it was deleted don't have the text. */
function sendRestoredText(call: Call, group: P.Group.Group, { id, element }: P.Chat.Message) {
  const event = groupEvent(call, group.id!.value, messageChange(group, id!, MessageChange.Element(element!)))
  call.sendEvent(groupAudience(group), P.Aggregate.BootEvent.Group(event))
}

/** Adds or removes the caller's own reaction. Doing it again has no effect. */
function react(
  message: P.Chat.Message,
  { reaction, change }: P.Reaction.ReactionEvent,
  accountId: P.Id.AccountId,
  now: P.Torvel.SecondClock,
) {
  const account = change.Match({ Insert: sent => sent.accountId, Remove: sent => sent })
  if (account.value !== accountId.value) throw refuse.unauthorized('An account can only add its own reactions')
  const reactions = (message.reactions ??= new P.Reaction.Reactions())
  const times = reactions.get(reaction) ?? new P.Reaction.AccountReactionTimes()

  if (change.IsOfKind('Remove')) {
    times.delete(accountId)
    if (!times.size) reactions.delete(reaction)
    return new ReactionEvent(reaction, change)
  }
  if (!times.size) reactions.add(reaction, times)
  if (!times.has(accountId)) times.add(accountId, now)
  const time = new AccountReactionTime(accountId, times.get(accountId)!)
  return new ReactionEvent(reaction, ReactionChange.Insert(time))
}

function messageChange({ chat }: P.Group.Group, id: P.Id.MessageId, change: P.Chat.MessageChange) {
  const messages = ChatChange.Messages(MessagesChange.Message(new MessageEvent(id, change)))
  return P.Group.GroupChange.Chat(new ChatEvent(chat!.chatId!, messages))
}
