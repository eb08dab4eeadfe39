import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import * as P from '#protocol'
import { assertIsQualifiedGroup, Group } from '../model/group/group.ts'
import { editDraftKey } from '../model/chat/context.ts'
import { type ChatMessageBase, Message } from '../model/chat/message.ts'
import { PendingMessage } from '../model/chat/pending.ts'
import type { QualifiedRequester } from '../identity/requesterStorage.ts'
import { useAlertStore } from '../stores/alert.ts'
import { useAuthStore } from '../session/auth.ts'
import { useChatStore } from '../stores/chat.ts'
import { useDraftStore } from '../stores/draft.ts'
import { useGroupStore } from '../stores/group.ts'
import { GroupChatHandler } from './groupHandler.ts'

/**
 * Messages on the server: their number, and which are deleted. A response contains at most the latest `most` of them.
 */
const server = { size: 0, most: Infinity, isDeleted: (_id: number) => false, fails: false }
/** Boundaries of all requests for messages. */
let asked: string[] = []

vi.mock('#protocol', async original => {
  const protocol = await original<typeof P>()
  return {
    ...protocol,
    GroupGetMessages: async ({ boundary }: P.Group.GetMessagesInput) => {
      const ids = boundary!.Match<number[]>({
        ...({} as Record<'All' | 'At' | 'First' | 'Page' | 'After', () => number[]>),
        Last: ({ value }) => range(server.size - value, server.size - 1),
        Range: ({ start, end }) => range(start.value, end.value),
        Random: ({ values }) => values.map(({ value }) => value),
      })
      const [first, last] = [ids[0], ids.at(-1)]
      asked.push(boundary!.is === 'Range' ? `${first}-${last}` : boundary!.is)
      if (server.fails) throw new Error('No connection')
      const held = ids.filter(id => id >= 0 && id < server.size)
      return new protocol.Chat.Messages(held.slice(-server.most).map(record))
    },
    GroupChangeMessage: async () => {
      throw new Error('Refused')
    },
  }
})

const range = (start: number, end: number) => Array.from({ length: end - start + 1 }, (_, at) => start + at)
const { Element, ElementKind, Elements } = P.Display
const around = (element: P.Display.Element) => new Elements([element])
function text(content: string) {
  const written = new Element({ kind: ElementKind.Text(new P.TorvelRuntime.TorvelString(content)) })
  return new Element({ kind: ElementKind.Root(around(new Element({ kind: ElementKind.Block(around(written)) }))) })
}
const record = (id: number) =>
  new P.Chat.Message({
    id: new P.Id.MessageId(id),
    accountId: new P.Id.AccountId(1),
    created: new P.Torvel.SecondClock(BigInt(1000 + id)),
    element: text(`message ${id}`),
    state: server.isDeleted(id) ? P.Common.State.Inactive() : P.Common.State.Active(),
  })

function handlerOf(id: number, chatId: number | null = 1) {
  const chat = chatId === null ? undefined : new P.Chat.ChatMeta({ chatId: new P.Id.ChatId(chatId) })
  const group = new P.Group.Group({ id: new P.Id.GroupId(id), profile: new P.Group.Profile(), chat })
  assertIsQualifiedGroup(group)
  return new GroupChatHandler(new Group(group))
}
/** Adds messages to the store as if they had just been written. */
function hold(groupId: number, ...ids: number[]) {
  for (const id of ids) useGroupStore().applyMessageEvent(groupId, id, P.Chat.MessageChange.Create(record(id)))
}
/** Adds a pending message that never gets a response. */
function send(handler: GroupChatHandler, content: string) {
  const fields = { accountId: new P.Id.AccountId(1), created: new Date(), element: text(content) }
  const pending = new PendingMessage(0, { ...fields, writtenAfter: handler.newestId })
  useChatStore().pendingMessages.set(handler.identifier, 0, pending)
}
const ids = (messages: ChatMessageBase[]) => messages.map(message => (message instanceof Message ? message.id : 'sent'))

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => {})
  asked = []
  Object.assign(server, { size: 201, most: Infinity, isDeleted: () => false, fails: false })
  const [accountId, emailId, deviceId] = [new P.Id.AccountId(1), new P.Id.EmailId(1), new P.Id.DeviceId(1)]
  const identity = new P.Auth.Identity({ accountId, emailId, deviceId })
  const token = new P.Auth.DeviceToken('token')
  useAuthStore().requester = new P.Auth.Requester({ identity, token }) as QualifiedRequester
})

describe('loading', () => {
  it.each<[string, { size?: number; target?: number; deleted?: number[] }, asked: string[], first?: number]>([
    ['requests the newest messages', {}, ['Last'], 151],
    ['requests messages around an older target', { target: 120 }, ['Last', '95-151'], 95],
    ['requests all messages from the first one for an early target', { target: 10 }, ['Last', '0-151'], 0],
    ['requests only messages around the target in a long chat', { size: 2000, target: 120 }, ['Last', '95-595'], 95],
    ['requests nothing else for a target among the newest messages', { target: 180 }, ['Last'], 151],
    ['requests no inverted range for a deleted target', { target: 180, deleted: [180] }, ['Last'], 151],
    [
      'requests older messages when all of the newest are deleted',
      { deleted: range(140, 200) },
      ['Last', '101-151'],
      101,
    ],
    ['loads an empty chat', { size: 0 }, ['Last'], undefined],
  ])('%s', async (_, { size = 201, target, deleted = [] }, expected, first) => {
    Object.assign(server, { size, isDeleted: (id: number) => deleted.includes(id) })
    const loaded = await handlerOf(3).loadMessages(target)
    expect(asked).toEqual(expected)
    expect(loaded.length ? Math.min(...loaded) : undefined).toBe(first)
    expect(new Set(loaded).size).toBe(loaded.length)
  })

  it('sends no request for a group without a chat', async () => {
    expect(await handlerOf(3, null).loadMessages()).toEqual([])
    expect(asked).toEqual([])
  })

  it.each<[string, held: number[], deleted: number[], asked: string[], received: number]>([
    ['loads one window', [150], [], ['100-150'], 51],
    ['loads the rest at the beginning of a chat', [30], [], ['0-30'], 31],
    ['loads nothing before the first message', [0, 1], [], [], 0],
    ['loads nothing without stored messages', [], [], [], 0],
    ['continues past deleted messages', [150], range(60, 149), ['100-150', '50-100'], 11],
    ['continues to the first message when all are deleted', [120], range(0, 119), ['70-120', '20-70', '0-20'], 1],
    ['loads messages before deleted ones when nothing else is stored', [40, 41], [40, 41], ['0-40'], 40],
  ])('previous messages: %s', async (_, held, deleted, expected, received) => {
    server.isDeleted = id => deleted.includes(id)
    hold(3, ...held)
    expect(await handlerOf(3).loadPreviousMessages()).toHaveLength(received)
    expect(asked).toEqual(expected)
  })

  it('loads the target even if a response ends before it', async () => {
    server.most = 20
    expect(await handlerOf(3).loadMessages(120)).toEqual([120, ...range(162, 200)])
  })

  it('requests missing messages only once, unless the request failed or the messages were removed from memory', async () => {
    const handler = handlerOf(3)
    hold(3, 3, 4, 7, 9)
    expect(handler.getMissingMessageIds()).toEqual([5, 6, 8])
    server.fails = true
    await expect(handler.loadSpecificMessages([5, 6, 8])).rejects.toThrow('No connection')
    server.fails = false
    for (let time = 0; time < 2; time++) await handler.loadSpecificMessages([5, 6, 8])
    expect(asked).toHaveLength(2)
    expect(handler.getMissingMessageIds()).toEqual([])
    handler.unloadMessagesBefore(9)
    await handler.loadSpecificMessages([5, 6, 8])
    expect(asked).toHaveLength(3)
  })
})

it('shows active messages in the order of their creation, followed by pending ones', () => {
  server.isDeleted = id => [2, 9].includes(id)
  const handler = handlerOf(3)
  hold(3, 9, 8, 2, 5)
  hold(4, 5, 6)
  send(handler, 'new')
  expect(ids(handler.loadedMessages)).toEqual([2, 5, 8, 9])
  expect(ids(handler.messages)).toEqual([5, 8, 'sent'])
  expect([handler.getEarliestMessageId()?.value, handler.getLatestMessageId()?.value]).toEqual([5, 8])
  useGroupStore().applyMessageEvent(4, 5, P.Chat.MessageChange.State(P.Common.State.Inactive()))
  expect(ids(handler.messages)).toEqual([5, 8, 'sent'])
})

it('applies edits and deletions at once; reverts refused ones with an alert, and keeps the text', async () => {
  const handler = handlerOf(3)
  hold(3, 5)
  const plain = () => handler.getMessage(5)!.element.plainText
  handler.editMessage(5, text('changed'))
  handler.deleteMessage(5)
  expect([plain(), handler.messages]).toEqual(['changed', []])
  await vi.waitFor(() => expect([plain(), ids(handler.messages)]).toEqual(['message 5', [5]]))
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(Array(2).fill('Your change was not saved'))
  expect(useDraftStore().getDraft(editDraftKey(handler.identifier, 5))).toEqual(text('changed'))
})

it('shows an alert when the server refuses a reaction', async () => {
  const handler = handlerOf(3)
  hold(3, 5)
  await handler.addReaction(5, P.Reaction.Reaction.Emoji(new P.Id.EmojiId(1)))
  expect(useAlertStore().alerts.map(({ title }) => title)).toEqual(['Your change was not saved'])
})

it('matches pending messages only with later ones, even when a gap is filled', async () => {
  const handler = handlerOf(3)
  hold(3, 100, 150)
  send(handler, 'message 120')
  hold(3, 150)
  await handler.loadPreviousMessages()
  await handler.loadSpecificMessages(handler.getMissingMessageIds())
  expect(handler.getMissingMessageIds()).toEqual([])
  expect(handler.getPendingMessages()).toHaveLength(1)
  const stored = new P.Chat.Message({ ...record(151), element: text('message 120') })
  useGroupStore().applyMessageEvent(3, 151, P.Chat.MessageChange.Create(stored))
  expect(handler.getPendingMessages()).toHaveLength(0)
})

it.each<[string, held: number[], stored: number, most?: number]>([
  ['', [0, 100], 101],
  [' in a chat that was empty', [], 0],
  [' with truncated responses', [0, 100], 101, 10],
])(
  'finds a pending message that the server stored during a long outage%s',
  async (_, held, stored, most = Infinity) => {
    const handler = handlerOf(3)
    handler.setLoaded()
    hold(3, ...held)
    const { newestId } = handler
    send(handler, `message ${stored}`)
    Object.assign(server, { size: 2000, most })
    await handler.loadMessages()
    expect(handler.getPendingMessages()).toHaveLength(1)
    await handler.loadMessagesSince(newestId)
    expect(handler.getPendingMessages()).toHaveLength(0)
    expect(handler.getMissingMessageIds().filter(id => id > stored)).toEqual([])
  },
)

it('finds a pending message while the open window removes older messages from memory', async () => {
  const handler = handlerOf(3)
  hold(3, 100)
  send(handler, 'message 101')
  server.size = 2000
  const stop = watch(
    () => handler.loadedMessages.length,
    () => handler.unloadMessagesBefore(1900),
  )
  await handler.loadMessagesSince(100)
  stop()
  expect(handler.getPendingMessages()).toHaveLength(0)
})

it('keeps all messages of the open chat, the newest of other recent chats, and none of chats opened long ago', () => {
  const { getGroupChatMessages, markChatOpened } = useGroupStore()
  const held = (groupId: number) => ids(getGroupChatMessages(groupId))
  const handler = handlerOf(1)
  handler.setLoaded()
  markChatOpened(1)
  hold(1, ...range(0, 300))
  hold(2, ...range(0, 300))
  expect(held(1)).toHaveLength(301)
  expect(held(2).length).toBeLessThan(100)
  expect(held(2).slice(-50)).toEqual(range(251, 300))

  markChatOpened(2)
  expect([held(1), handler.hasLoaded]).toEqual([range(251, 300), true])
  for (const other of range(3, 32)) markChatOpened(other)
  expect([held(1), handler.hasLoaded]).toEqual([[], false])
})
