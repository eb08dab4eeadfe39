import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { nextTick, watch } from 'vue'
import * as P from '#protocol'
import { retrieveStoredDevice } from '#client/identity/device.ts'
import { socketConnection } from '#client/session/socket.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/session/auth.ts'
import { useEventStore } from '#client/stores/event.ts'
import { useInitializationStore } from '#client/session/initialization.ts'
import { useStreamingStore } from '#client/session/streaming.ts'
import { refuse } from '#server/refusal.ts'
import { mailedLinkParams, PASSWORD, startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClient, openClientOf } from './client.ts'

let server: TestServer
beforeAll(async () => void (server = await startTestServer({ faults: {} })))
afterEach(() => {
  closeClient()
  server.faults.response = undefined
})
afterAll(() => server.close())

test('a new user can sign up and activate, stays signed in, and leaves no data after signing out', async () => {
  const address = 'ann@example.org'
  const { router, vault } = await openClient(server, { path: '/signIn' })
  await useAuthStore().signUp(address, 'Ann', PASSWORD, '')
  expect(router.currentRoute.value.path).toBe('/mustActivate')
  expect(useAuthStore()).toMatchObject({ activationEmail: address, requester: null })
  await useAuthStore().activateAccount(address, (await mailedLinkParams(server, address)).get('token')!)
  expect(useAccountStore().activeProfile).toMatchObject({ name: 'Ann', isOnline: true })
  const { token } = useAuthStore().requester!

  // A guest page ignores the stored session, but doesn't delete it.
  closeClient()
  await openClient(server, { vault, path: '/signIn' })
  expect(useAuthStore().requester).toBeNull()

  closeClient()
  const next = await openClient(server, { vault })
  expect(useAccountStore().activeProfile?.name).toBe('Ann')
  expect(useAuthStore().requester!.token).toEqual(token)
  const log = JSON.stringify(useEventStore().getEvents(), (_, value) => (typeof value === 'bigint' ? 0 : value))
  expect(useEventStore().events.size).toBeGreaterThan(0)
  expect(log).not.toContain(token.value)

  await useAuthStore().signOut()
  expect(next.router.currentRoute.value.path).toBe('/signIn')
  expect(vault.secrets).toEqual({})
  expect([useAccountStore().accounts.size, useEventStore().events.size]).toEqual([0, 0])
  await vi.waitFor(() => expect(socketConnection.isConnected).toBe(true))
  await expect(useAuthStore().signOut()).rejects.toThrow('[Auth/signOut]: No requester.  User')
})

test('a failed sign-up or sign-out keeps the current session', async () => {
  const { vault } = await openClientOf(server, 'Abe')
  const { requester } = useAuthStore()
  const before = { ...vault.secrets }
  server.faults.response = () => ({ refuse: refuse.withUserMessage('Not now') })
  await expect(useAuthStore().signUp('new@example.org', 'New', PASSWORD, '')).rejects.toMatchObject({ is: 'Message' })
  await expect(useAuthStore().signOut()).rejects.toMatchObject({ is: 'Message' })
  expect([useAuthStore().requester, vault.secrets]).toEqual([requester, before])
})

test('a refused sign-in is retried once as a new device', async () => {
  const { address } = await server.newPerson('Bea')
  const { router } = await openClient(server, { path: '/signIn' })
  const refusals = [refuse.unauthenticated('Unknown device'), undefined, refuse.unauthorized('No'), undefined]
  server.faults.response = call => (call === 'AccountSignIn' ? { refuse: refusals.shift() } : undefined)
  await useAuthStore().signIn(address, PASSWORD)
  expect(router.currentRoute.value.path).toBe('/find')
  await expect(useAuthStore().signIn(address, PASSWORD)).rejects.toMatchObject({ is: 'Call' })
  await expect(useAuthStore().signIn(address, 'wrong')).rejects.toMatchObject({ is: 'Message' })
  expect(useInitializationStore().isInitializing).toBe(false)
})

test('the loading screen covers the page once during a sign-in, until the home page is open', async () => {
  const { address } = await server.newPerson('Bud')
  const { router } = await openClient(server, { path: '/signIn' })
  const initialization = useInitializationStore()
  const seen: unknown[] = []
  const stop = watch(
    () => initialization.isInitializing,
    covered => seen.push([covered, router.currentRoute.value.path]),
  )
  await useAuthStore().signIn(address, PASSWORD)
  await nextTick()
  stop()
  expect(seen).toEqual([
    [true, '/signIn'],
    [false, '/find'],
  ])
})

test('the password and the name of the device can be changed', async () => {
  const { otherDevice } = await openClientOf(server, 'Bo')
  const auth = useAuthStore()
  const name = new P.Common.Name('Desk')
  await auth.updateDevice(auth.device!.id!, P.Auth.DeviceChange.Name(name))
  expect([auth.device!.name, retrieveStoredDevice()!.name]).toEqual([name, name])
  await auth.changePassword('another horse')
  await auth.signOut()
  await expect(auth.signIn(otherDevice.address, PASSWORD)).rejects.toMatchObject({ is: 'Message' })
  await auth.signIn(otherDevice.address, 'another horse')
  expect(useAccountStore().activeProfile?.name).toBe('Bo')
})

test.each([
  ['is deleted when the server rejects it', refuse.unauthenticated(''), { path: '/signIn', secrets: 0, error: null }],
  ['is kept for a retry when the server fails', refuse.notFound(''), { path: '/retry', secrets: 2, error: null }],
  [
    'is kept on a server message',
    refuse.withUserMessage('Back at noon.'),
    { path: '/find', secrets: 2, error: 'Back at noon.' },
  ],
])('a stored session %s', async (_, refusal, { path, secrets, error }) => {
  const { vault } = await openClientOf(server, `Cat${path.slice(1)}`)
  closeClient()
  server.faults.response = call => (call === 'AggregateBoot' ? { refuse: refusal } : undefined)
  const { router } = await openClient(server, { vault })
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe(path))
  expect(Object.keys(vault.secrets)).toHaveLength(secrets)
  const { bootError } = useInitializationStore()
  expect(bootError instanceof P.Error.Error ? bootError.value : bootError).toEqual(error && new P.Error.Message(error))
})

test('a session that the server has ended leaves no data for the next user', async () => {
  const { router } = await openClientOf(server, 'Gus')
  expect(useEventStore().events.size).toBeGreaterThan(0)
  server.faults.response = call => (call === 'AggregateBoot' ? { refuse: refuse.unauthenticated('') } : undefined)
  await useInitializationStore().initializeApp(useAuthStore().requester, true)
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/signIn'))
  expect([useAuthStore().requester, useEventStore().events.size]).toEqual([null, 0])
})

test('the baseline of another account ends the boot, but is not applied', async () => {
  const { otherDevice } = await openClientOf(server, 'Dan')
  const eve = await server.newPerson('Eve')
  const baselines = () =>
    useEventStore()
      .getEvents()
      .filter(({ event }) => event.is === 'Baseline').length
  const before = baselines()
  await useStreamingStore().boot(eve.requester)
  expect(baselines()).toBe(before + 1)
  expect([...useAccountStore().accounts.keys()]).toEqual([otherDevice.accountId.value])
  expect(useAccountStore().getProfile(eve.accountId)).toBeNull()
})

test('parallel boots share one request, and only the last caller gets its error', async () => {
  await openClientOf(server, 'Fin')
  const requester = useAuthStore().requester!
  const { boot } = useStreamingStore()
  const { size } = useEventStore().events
  await Promise.all([boot(requester), boot(requester)])
  expect(useEventStore().events.size).toBe(size + 1)
  server.faults.response = () => ({ refuse: refuse.notFound('') })
  const outcomes = await Promise.allSettled([boot(requester), boot(requester)])
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
})

test('the user is shown as offline after a failed ping, until one succeeds', async () => {
  await openClientOf(server, 'Gus')
  const { ping } = useStreamingStore()
  const isOnline = () => useAccountStore().activeProfile?.isOnline
  server.faults.response = () => ({ refuse: refuse.notFound('') })
  await ping()
  expect(isOnline()).toBe(false)
  server.faults.response = undefined
  await ping()
  expect(isOnline()).toBe(true)
})
