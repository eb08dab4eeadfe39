import type * as P from '#protocol'
import type { Group } from '../model/group/group.ts'
import { useAccountStore } from '../stores/account.ts'
import { describeAttachmentsChange } from './attachments.ts'
import { type Described, type DescribedRoute, describe, type EventDescription } from './description.ts'
import { resolveAccountName } from './names.ts'
import { withMessageQuery } from './routes.ts'

/** Describes a change in a chat. `chatPhrase` names the chat at the start of a sentence. */
export async function describeChatChange(
  group: Group,
  change: P.Chat.ChatChange,
  chatPhrase = 'A chat',
  route?: DescribedRoute,
): Promise<EventDescription> {
  return change.Match<Described>({
    Create: () => describe('ChatCreate', 'A new chat was created.', route),
    Messages: messages => describeMessagesChange(group, messages, chatPhrase, route),
    MessageCount: ({ value }) =>
      describe('ChatMessageCount', `${chatPhrase} had its number of messages changed to ${value}.`, route),
    State: state =>
      state.IsOfKind('Active')
        ? describe('ChatActive', `${chatPhrase} was unlocked.`, route)
        : describe('ChatLocked', `${chatPhrase} was locked.`, route),
  })
}

export async function describeMessagesChange(
  group: Group,
  change: P.Chat.MessagesChange,
  chatPhrase: string,
  route?: DescribedRoute,
): Promise<EventDescription> {
  return change.Match<Described>({
    Progress: async progress => {
      const account = await resolveAccountName(progress.value, { capitalize: true })
      return progress.IsOfKind('Started')
        ? describe('ChatMessageProgressStarted', `${account} started typing a message.`, route)
        : describe('ChatMessageProgressStopped', `${account} stopped typing a message.`, route)
    },
    Message: event => describeMessageChange(group, event.change, chatPhrase, event.messageId.value, route),
  })
}

export async function describeMessageChange(
  _group: Group,
  change: P.Chat.MessageChange,
  chatPhrase: string,
  messageId: number | null,
  route?: DescribedRoute,
): Promise<EventDescription> {
  const messageRoute = messageId === null ? route : withMessageQuery(route, messageId)
  return change.Match<Described>({
    Attachments: attachments => describeAttachmentsChange(attachments, `a message in ${chatPhrase}`),
    Create: async ({ accountId }) => {
      const author = accountId && (await useAccountStore().requestProfile(accountId))
      return describe(
        'ChatMessageCreated',
        `${chatPhrase} has a new message${author ? ` from ${author.name}` : ''}.`,
        messageRoute,
      )
    },
    Element: () => describe('ChatMessageElement', `${chatPhrase} had a message edited.`, messageRoute),
    Reaction: ({ change: reaction }) =>
      reaction.Match({
        Insert: async ({ accountId }) => {
          const account = await resolveAccountName(accountId)
          return describe(
            'ChatMessageReactionInserted',
            `${chatPhrase} had a message reacted to by ${account}.`,
            messageRoute,
          )
        },
        Remove: async accountId => {
          const account = await resolveAccountName(accountId)
          return describe(
            'ChatMessageReactionRemoved',
            `${chatPhrase} had a message unreacted to by ${account}.`,
            messageRoute,
          )
        },
      }),
    State: state =>
      state.IsOfKind('Active')
        ? describe('ChatMessageActive', `${chatPhrase} had a message restored.`, messageRoute)
        : describe('ChatMessageInactive', `${chatPhrase} had a message deleted.`, messageRoute),
  })
}
