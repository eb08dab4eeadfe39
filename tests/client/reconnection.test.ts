import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { GroupChatHandler } from '#client/chat/groupHandler.ts'
import { toValueIdSet } from '#client/requests/boundary.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useConnectionStore } from '#client/session/connection.ts'
import { useDraftStore } from '#client/stores/draft.ts'
import { useEventStore } from '#client/stores/event.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { refuse } from '#server/refusal.ts'
import { useStreamingStore } from '#client/session/streaming.ts'
import { Person, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClient, openClientOf, setChatRoute } from './client.ts'
import { messageContent, sendMessageAs } from './messages.ts'

let server: TestServer
beforeAll(async () => void (server = await startTestServer({ faults: {} })))
afterEach(() => {
  closeClient()
  server.faults.response = undefined
})
afterAll(() => server.close())

const waitUntilOnline = () => vi.waitFor(() => expect(useConnectionStore().phase).toBe('online'), 3000)

/** Drops all connections, and refuses new ones for the given time in milliseconds. */
function disconnectFor(ms: number) {
  server.faults.refuseConnections = true
  server.dropConnections()
  setTimeout(() => (server.faults.refuseConnections = false), ms)
}

test('the session resumes after an outage and loads the messages written meanwhile', async () => {
  const { otherDevice } = await openClientOf(server, 'Fay')
  const groups = useGroupStore()
  const groupId = await groups.createGroup('Chess', P.Common.Visibility.Private(), '')
  const chat = new GroupChatHandler(groups.getGroup(groupId)!)
  await chat.loadMessages()
  chat.setLoaded()
  await chat.sendMessage(messageContent('Before'))
  setChatRoute(groupId)

  disconnectFor(100)
  await vi.waitFor(() => expect(useConnectionStore().clientDisconnected).toBe(true))
  await vi.waitFor(() => expect(server.faults.refuseConnections).toBe(false))
  const again = await Person.signIn(await server.connect(), otherDevice.address)
  await sendMessageAs(again, groupId, 'Meanwhile')
  await waitUntilOnline()
  await vi.waitFor(() => expect(chat.loadedMessages).toHaveLength(2))
  await sendMessageAs(again, groupId, 'After')
  await vi.waitFor(() => expect(chat.loadedMessages).toHaveLength(3))
})

const countBaselines = () =>
  useEventStore()
    .getEvents()
    .filter(({ event }) => event.is === 'Baseline').length

test('each reconnect loads the baseline once, even if the server refuses the first attempts', async () => {
  await openClientOf(server, 'Kim')
  const before = countBaselines()
  server.dropConnections()
  await vi.waitFor(() => expect(countBaselines()).toBe(before + 1))
  await waitUntilOnline()

  const refusals = [refuse.notFound(''), refuse.withUserMessage('Back at noon.')]
  server.faults.response = call => (call === 'AggregateBoot' ? { refuse: refusals.shift() } : undefined)
  server.dropConnections()
  await vi.waitFor(() => expect(refusals).toEqual([]), 3000)
  await waitUntilOnline()
  await useStreamingStore().ping()
  expect(countBaselines()).toBe(before + 2)
  expect(useInitializationStore().bootError).toBeNull()
})

test('resetTracking loads the baseline again, on a new connection if the server refuses it', async () => {
  await openClientOf(server, 'Ned')
  const before = countBaselines()
  await useStreamingStore().resetTracking()
  expect(countBaselines()).toBe(before + 1)
  const refusals = [refuse.notFound('')]
  server.faults.response = call => (call === 'AggregateBoot' ? { refuse: refusals.shift() } : undefined)
  await useStreamingStore().resetTracking()
  expect(countBaselines()).toBe(before + 2)
  expect(useConnectionStore().phase).toBe('online')
})

test('accounts, drafts and the route survive further disconnections while reconnecting', async () => {
  const { router } = await openClientOf(server, 'Lou')
  await router.push('/friends')
  const { accounts } = useAccountStore()
  const mine = [...accounts.keys()]
  const draft = messageContent('Half a')
  useDraftStore().setDraft('chat', draft)
  let boots = 0
  server.faults.response = call => {
    if (call === 'AggregateBoot' && ++boots < 3) server.dropConnections()
  }
  server.dropConnections()
  await vi.waitFor(() => expect(boots).toBe(3), 4000)
  await waitUntilOnline()
  expect(useInitializationStore().bootError).toBeNull()
  expect([...accounts.keys()]).toEqual(mine)
  expect([useDraftStore().getDraft('chat'), router.currentRoute.value.path]).toEqual([draft, '/friends'])
})

test('notifications read on another device during an outage are read after reconnecting', async () => {
  const { otherDevice } = await openClientOf(server, 'Ivy')
  const me = useAccountStore().activeAccountId!
  const badge = () => useNotificationStore().getAccountNotificationAggregator(me).hasAnyNotifications
  const sender = await server.newPerson('Jan')
  const friendId = P.Account.FriendId.AccountId(otherDevice.accountId)
  await sender.changeFriend(friendId, P.Account.FriendChange.Invited(P.Account.InviteRole.Sender()))
  await vi.waitFor(() => expect(badge()).toBe(true))

  disconnectFor(100)
  await vi.waitFor(() => expect(server.faults.refuseConnections).toBe(false))
  const again = await Person.signIn(await server.connect(), otherDevice.address)
  const read = P.Common.EntriesChange.Remove(toValueIdSet(useNotificationStore().myNotifications.map(({ id }) => id)))
  const change = P.Account.AccountChange.UnreadNotificationIds(read)
  await again.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: again.accountId, change }))
  await waitUntilOnline()
  await vi.waitFor(() => expect(badge()).toBe(false))
})

test('the client starts without an error when the server becomes reachable shortly afterwards', async () => {
  const { vault } = await openClientOf(server, 'Gil')
  closeClient()
  disconnectFor(100)
  await openClient(server, { vault })
  expect(useAccountStore().activeProfile?.name).toBe('Gil')
  await waitUntilOnline()
  expect(useInitializationStore().bootError).toBeNull()
})

test('a start fails promptly when the connection is lost during the boot request, and can be retried', async () => {
  const { vault } = await openClientOf(server, 'Joe')
  closeClient()
  let isUnderWay = false
  server.faults.response = call => {
    if (call !== 'AggregateBoot') return
    isUnderWay = true
    return { delay: 60_000 }
  }
  const opening = openClient(server, { vault })
  await vi.waitFor(() => expect(isUnderWay).toBe(true))
  disconnectFor(6000)
  await opening
  expect(server.faults.refuseConnections).toBe(true)
  expect(useInitializationStore().bootError).not.toBeNull()

  server.faults.response = undefined
  await vi.waitFor(() => expect(server.faults.refuseConnections).toBe(false), 6000)
  expect(await useConnectionStore().manualReconnect()).toBe(true)
  await waitUntilOnline()
})

test('reconnecting stops after four attempts until the user retries', async () => {
  await openClientOf(server, 'Hal')
  const connection = useConnectionStore()
  const start = vi.spyOn(socketConnection, 'start')
  server.faults.refuseConnections = true
  server.dropConnections()
  await vi.waitFor(() => expect(connection.exhaustedReconnectionAttempts).toBe(true), 10_000)
  expect(start).toHaveBeenCalledTimes(4)
  expect(connection).toMatchObject({ phase: 'retryingInBackground', clientDisconnected: true, isReconnecting: false })
  server.faults.refuseConnections = false
  expect(await connection.manualReconnect()).toBe(true)
  await waitUntilOnline()
  expect(useAccountStore().activeProfile).toMatchObject({ name: 'Hal', isOnline: true })

  connection.handlePlatformBlur()
  connection.isPaused = true
  await connection.handlePlatformFocus()
  expect(socketConnection.isConnected).toBe(true)
  await waitUntilOnline()

  start.mockClear()
  await connection.resetWS()
  expect(start).toHaveBeenCalledOnce()
  await waitUntilOnline()
})
