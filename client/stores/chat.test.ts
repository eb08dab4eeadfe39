import { createPinia, setActivePinia } from 'pinia'
import { nextTick } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import * as P from '#protocol'
import { Account, assertIsQualifiedAccount } from '../model/account/account.ts'
import { groupChatContext } from '../model/chat/context.ts'
import { assertIsQualifiedMessage, Message } from '../model/chat/message.ts'
import { requesterOf } from '../testing.ts'
import { useAccountStore } from './account.ts'
import { useAuthStore } from '../session/auth.ts'
import { useChatStore } from './chat.ts'

const { Element, ElementKind, Elements } = P.Display
const text = (content: string) => new Element({ kind: ElementKind.Text(new P.TorvelRuntime.TorvelString(content)) })
const bold = (content: string) => new Element({ kind: ElementKind.Bold(new Elements([text(content)])) })
const root = (...lines: P.Display.Element[][]) => {
  const blocks = lines.map(line => new Element({ kind: ElementKind.Block(new Elements(line)) }))
  return new Element({ kind: ElementKind.Root(new Elements(blocks)) })
}
function message(element: P.Display.Element, accountId = 1, number = 7) {
  const id = new P.Id.MessageId(number)
  const created = new P.Torvel.SecondClock(1n)
  const record = new P.Chat.Message({ id, accountId: new P.Id.AccountId(accountId), created, element })
  assertIsQualifiedMessage(record)
  const target = P.Attachment.AttachmentTarget.GroupMessageId(new P.Id.GroupMessageId(new P.Id.GroupId(3), id))
  return new Message(record, target, groupChatContext(3))
}

const CHAT = 'group_3'
const accepted = async () => {}
const unanswered = () => new Promise<never>(() => {})
const refused = async () => {
  throw P.Error.Error.Message(new P.Error.Message('Too long'))
}

const lost = async () => {
  throw new Error('No connection')
}

function signIn(id = 1) {
  useAuthStore().requester = requesterOf(id)
  const record = new P.Account.Account({ id: new P.Id.AccountId(id) })
  assertIsQualifiedAccount(record)
  useAccountStore().accounts.set(id, new Account(record, null))
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

it.each<[string, P.Display.Element, string | null]>([
  ['one line', root([text('Hello')]), 'Hello'],
  ['two lines', root([text('a')], [text('b')]), null],
  ['a formatted line', root([bold('a')]), null],
  ['plain and formatted text', root([text('a'), bold('b')]), null],
  ['an empty root', root(), null],
  ['an element that is no root', text('a'), null],
])('finds the plain text of %s', (_, element, plainText) => {
  expect(message(element).element.plainText).toBe(plainText)
})

describe('pending messages', () => {
  const add = (element: P.Display.Element, send: () => Promise<void> = unanswered) =>
    useChatStore().addPendingMessage(CHAT, { element, writtenAfter: 6 }, send)
  const pending = () => useChatStore().getPendingMessages(CHAT)
  const left = () => pending().map(({ identifier }) => identifier)
  const arrive = (element: P.Display.Element, accountId?: number, id?: number) =>
    useChatStore().checkAndRemovePendingMessage(CHAT, message(element, accountId, id))

  it("can't be added without an active account", () => {
    expect(() => add(text('a'))).toThrow('[Chat/addPendingMessage]: No active account.')
    expect(left()).toEqual([])
  })

  it('are removed one by one as equal messages arrive from the server', async () => {
    signIn()
    add(root([bold('a')]))
    add(root([text('ok')]), lost)
    add(root([text('ok')]), accepted)
    await vi.waitFor(() => expect(pending()[1]?.failure?.kind).toBe('unanswered'))
    arrive(root([text('ok')]), 2)
    expect(left()).toEqual([0, 1, 2])
    arrive(root([text('ok')]))
    expect(left()).toEqual([0, 1])
    arrive(root([text('ok')]))
    expect(left()).toEqual([0, 1])
    arrive(root([text('ok')]), 1, 8)
    expect(left()).toEqual([0])
  })

  it('with formatting are hidden when any formatted message arrives, and shown again if sending fails', async () => {
    signIn()
    let fail!: (reason: Error) => void
    add(root([bold('a')]), () => new Promise<void>((_, reject) => (fail = reject)))
    arrive(root([bold('from another window')]))
    expect(left()).toEqual([])
    fail(new Error('No connection'))
    await vi.waitFor(() => expect(left()).toEqual([0]))
    arrive(root([bold('once more')]), 1, 8)
    expect(left()).toEqual([0])
  })

  it('remain after a refusal, even if an equal message arrives', async () => {
    signIn()
    add(text('a'), refused)
    await vi.waitFor(() => expect(pending()[0]?.failure).toEqual({ kind: 'refusedText', text: 'Too long' }))
    arrive(text('a'))
    expect(left()).toEqual([0])
  })

  it("written before the chat was loaded don't match older messages", () => {
    signIn()
    useChatStore().addPendingMessage(CHAT, { element: text('a'), writtenAfter: null }, unanswered)
    arrive(text('a'))
    expect(left()).toEqual([0])
  })

  it('sent quietly are hidden unless sending fails', async () => {
    signIn()
    let fail!: (reason: Error) => void
    const send = () => new Promise<void>((_, reject) => (fail = reject))
    useChatStore().addPendingMessage(CHAT, { element: text('a'), isHiddenWhilePending: true }, send)
    expect(left()).toEqual([])
    fail(new Error('No connection'))
    await vi.waitFor(() => expect(left()).toEqual([0]))
  })

  it('are sorted after the newest message, even if the local clock is slow', () => {
    signIn()
    const earliestDate = new Date(Date.now() + 60_000)
    useChatStore().addPendingMessage(CHAT, { element: text('a'), earliestDate }, unanswered)
    expect(pending()[0]?.created).toEqual(earliestDate)
  })

  it('keep their error until the next attempt', async () => {
    signIn()
    const store = useChatStore()
    const id = add(text('a'), refused)
    await vi.waitFor(() => expect(pending()[0]?.error).toBe('Too long'))
    const offline = vi.fn().mockRejectedValue(new Error('secret detail'))
    await store.retryPendingMessage(CHAT, id, offline)
    expect(offline).toHaveBeenCalledWith(id)
    expect(pending()[0]?.error).toBe('An unexpected error has occurred.')
    await store.retryPendingMessage(CHAT, id, accepted)
    expect(pending()[0]?.error).toBeNull()
    store.removePendingMessage(CHAT, id)
    await expect(store.retryPendingMessage(CHAT, id, accepted)).rejects.toThrow('Message not found.')
    expect(add(text('b'))).toBe(1)
    store.$reset()
    expect(add(text('c'))).toBe(0)
  })

  it('are only visible to the profile that wrote them', async () => {
    const store = useChatStore()
    signIn(1)
    const id = add(text('a'), lost)
    signIn(2)
    expect(left()).toEqual([])
    await expect(store.retryPendingMessage(CHAT, id, accepted)).rejects.toThrow('Message not found.')
    signIn(1)
    expect(left()).toEqual([id])
    signIn(2)
    arrive(text('a'), 1)
    signIn(1)
    expect(left()).toEqual([])
  })
})

it('stops editing when the user composes a message, and vice versa', async () => {
  const store = useChatStore()
  store.editingMessage = 0
  await nextTick()
  store.composingMessage = true
  await nextTick()
  expect(store.editingMessage).toBeNull()
  store.editingMessage = 4
  await nextTick()
  expect(store.composingMessage).toBe(false)
})
