import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { GroupChatHandler } from '#client/chat/groupHandler.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useChatStore } from '#client/stores/chat.ts'
import { useConnectionStore } from '#client/session/connection.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { refuse } from '#server/refusal.ts'
import { type Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf, setChatRoute } from './client.ts'
import { messageContent, sendMessageAs } from './messages.ts'

const { MessageChange } = P.Chat
const { MemberChange } = P.Group

let server: TestServer
let ben: Person
let groupId: number
let chat: GroupChatHandler

beforeAll(async () => {
  server = await startTestServer({ faults: {} })
  await openClientOf(server, 'Ann')
  ben = await server.newPerson('Ben')
})
beforeEach(async () => {
  const { createGroup, updateMember, getGroup } = useGroupStore()
  groupId = await createGroup('Chess', P.Common.Visibility.Private(), '')
  await updateMember(ben.accountId, groupId, MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await ben.changeMember(new P.Id.GroupId(groupId), ben, MemberChange.Accepted())
  chat = new GroupChatHandler(getGroup(groupId)!)
  expect(await chat.loadMessages()).toEqual([])
  chat.setLoaded()
})
afterAll(async () => {
  closeClient()
  await server.close()
})

const write = (text: string) =>
  useChatStore().addPendingMessage(chat.identifier, { element: messageContent(text) }, () =>
    chat.sendMessage(messageContent(text)),
  )
const benChanges = (id: number, change: P.Chat.MessageChange) =>
  ben.changeMessage(new P.Id.GroupId(groupId), id, change)
const benWrites = (text: string) => sendMessageAs(ben, groupId, text)
const shown = () => chat.messages.map(({ element }) => element.plainText)
const shows = (...texts: string[]) => vi.waitFor(() => expect(shown()).toEqual(texts), 5000)

test('messages, edits, deletions and reactions apply once, even if the server repeats its events', async () => {
  server.faults.repeatEvents = true
  write('Hello')
  expect(shown()).toEqual(['Hello'])
  await vi.waitFor(() => expect(chat.getPendingMessages()).toEqual([]))
  write('ok')
  write('ok')
  await vi.waitFor(() => expect(chat.getPendingMessages()).toEqual([]))
  await benWrites('Hi')
  await shows('Hello', 'ok', 'ok', 'Hi')
  expect(chat.loadedMessages.map(({ id, accountId }) => [id, accountId === ben.accountId.value])).toEqual([
    [0, false],
    [1, false],
    [2, false],
    [3, true],
  ])

  await benChanges(3, MessageChange.Element(messageContent('Hi there')))
  await shows('Hello', 'ok', 'ok', 'Hi there')
  chat.deleteMessage(1)
  chat.editMessage(0, messageContent('Hello, Ben'))
  expect(shown()).toEqual(['Hello, Ben', 'ok', 'Hi there'])

  const smile = P.Reaction.Reaction.Emoji(new P.Id.EmojiId(7))
  const time = new P.Reaction.AccountReactionTime(ben.accountId, new P.Torvel.SecondClock(1n))
  await chat.addReaction(3, smile)
  await benChanges(
    3,
    MessageChange.Reaction(new P.Reaction.ReactionEvent(smile, P.Reaction.ReactionChange.Insert(time))),
  )
  const me = useAccountStore().activeAccount!.id
  const reacted = () =>
    chat
      .getMessage(3)!
      .reactions.emojiReactions.get(7)
      ?.map(([id]) => id)
  await vi.waitFor(() => expect(reacted()).toEqual([me, ben.accountId.value]))
  await chat.removeReaction(3, smile)
  expect(reacted()).toEqual([ben.accountId.value])
  server.faults.repeatEvents = false

  // The server has stored what the client shows.
  const before = shown()
  await chat.loadMessages()
  expect(shown()).toEqual(before)
  expect(chat.getMessage(0)!.edits.editedBy).toBe(me)
  expect(reacted()).toEqual([ben.accountId.value])
})

test('a refused edit or deletion is undone, and a refused message can be sent again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const text of ['Hello', 'ok', 'Hi']) await benWrites(text)
  await shows('Hello', 'ok', 'Hi')
  const before = shown()
  server.faults.response = call =>
    call === 'GroupChangeMessage' ? { refuse: refuse.withUserMessage('Not now') } : undefined
  chat.deleteMessage(2)
  chat.editMessage(0, messageContent('Changed'))
  const id = write('Later')
  expect(shown()).toEqual(['Changed', 'ok', 'Later'])
  await shows(...(before as string[]), 'Later')
  await vi.waitFor(() => expect(chat.getPendingMessages()[0]!.error).toBe('Not now'))
  server.faults.response = undefined
  await useChatStore().retryPendingMessage(chat.identifier, id, () => chat.sendMessage(messageContent('Later')))
  expect(chat.getPendingMessages()).toEqual([])
  expect(shown()).toEqual([...before, 'Later'])
})

test('messages missed during an outage load after reconnecting, even more than one page of them', async () => {
  const before = ['Hello']
  await benWrites('Hello')
  await shows(...before)
  setChatRoute(chat.group.id)
  const missed = Array.from({ length: 60 }, (_, at) => `missed ${at}`)
  server.faults.refuseConnections = true
  socketConnection.stop()
  for (const text of missed) await benWrites(text)
  expect(shown()).toEqual(before)
  server.faults.refuseConnections = false
  await shows(...before, ...missed.slice(10))
  await chat.loadSpecificMessages(chat.getMissingMessageIds())
  expect(shown()).toEqual([...before, ...missed])
  await vi.waitFor(() => expect(useConnectionStore().isPaused).toBe(false))
  expect([chat.canSendMessages, chat.canEditMessages]).toEqual([true, true])
  await benWrites('And on')
  await shows(...before, ...missed, 'And on')
})
