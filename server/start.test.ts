import { afterEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import * as P from '#protocol'
import { refuse } from './refusal.ts'
import type { Faults } from './socket/faults.ts'
import { Person, startTestServer, type TestServer } from './testing.ts'

let server: TestServer
afterEach(() => server.close())

const presenceHeard = (person: Person) =>
  person.client.event(event => {
    if (!event.IsOfKind('Profile')) return
    const { accountId, change }: P.Account.ProfileEvent = event.value
    return change!.IsOfKind('Online') && { accountId, online: change!.value.value }
  })

test('shows friends as online when they connect, and as offline when they stop responding or disconnect', async () => {
  server = await startTestServer({ presenceTimeout: 1000 })
  const ann = await server.newPerson('Ann')
  const bob = await server.newPerson('Bob')
  await ann.befriend(bob)
  const alive = setInterval(() => ann.call('AccountPing', ann.requester).catch(() => {}), 100)
  const { accountId } = bob

  expect(await presenceHeard(ann)).toEqual({ accountId, online: true })
  expect(await presenceHeard(ann)).toEqual({ accountId, online: false })
  await bob.call('AccountPing', bob.requester)
  expect(await presenceHeard(ann)).toEqual({ accountId, online: true })
  bob.client.close()
  expect(await presenceHeard(ann)).toEqual({ accountId, online: false })
  await Person.signIn(await server.connect(), bob.address)
  expect(await presenceHeard(ann)).toEqual({ accountId, online: true })
  clearInterval(alive)
})

test('shows two friends who reconnect at the same time as online to each other', async () => {
  server = await startTestServer()
  const ann = await server.newPerson('Ann')
  const bob = await server.newPerson('Bob')
  await ann.befriend(bob)
  server.dropConnections()
  await vi.waitFor(() => expect([ann, bob].map(({ client }) => client.socket.readyState)).toEqual([3, 3]))

  const clients = [await server.connect(), await server.connect()]
  await Promise.all([ann, bob].map(({ requester }, at) => clients[at]!.call('AggregateBoot', requester)))
  const found = clients.map((client, at) =>
    client.event(event => {
      if (event.IsOfKind('Baseline')) return event.value.online!.has([bob, ann][at]!.accountId)
      return event.IsOfKind('Profile') && (event.value as P.Account.ProfileEvent).change!.IsOfKind('Online')
    }),
  )
  expect(await Promise.all(found)).toEqual([true, true])
})

test('rejects or ignores invalid frames, and closes only the connection that sends an oversized one', async () => {
  server = await startTestServer()
  const ann = await server.newPerson('Ann')
  const socket = new WebSocket(`ws://127.0.0.1:${server.port}/torvel`)
  await new Promise(open => socket.once('open', open))
  const responses: Uint8Array[] = []
  socket.on('message', (bytes: Buffer) => responses.push(new Uint8Array(bytes)))
  const header = (call: number, ...rest: number[]) => Buffer.from([0, 0, 0, 99, 0, 0, call >> 8, call & 255, ...rest])
  socket.send('a text')
  socket.send(Buffer.from([1, 2, 3]))
  socket.send(header(7))
  socket.send(header(1260, 0, 0, 0, 9, 1))
  socket.send(header(1260, 0, 0, 0, 0, 1))
  await vi.waitFor(() => expect(responses).toHaveLength(3))
  const statuses = responses.map(bytes => {
    const { header: head, buffer } = P.readFrame(bytes)
    expect(head).toMatchObject({ id: 99, error: true, role: P.HeaderRole.Producer })
    return (P.Error.Error.Read(buffer).value as P.Error.Call).status!.is
  })
  expect(statuses).toEqual(['Unimplemented', 'Usage', 'Usage'])

  socket.send(Buffer.alloc(5 * 1024 * 1024))
  await vi.waitFor(() => expect(socket.readyState).toBe(WebSocket.CLOSED))
  expect((await ann.call('AccountPing', ann.requester)).value).toBeGreaterThan(0)
})

test('disconnects a client that doesn’t read, without delaying others', async () => {
  server = await startTestServer()
  const ann = await server.newPerson('Ann')
  const lazy = await Person.signIn(await server.connect(), ann.address)
  const gone = new Promise(resolve => lazy.client.socket.once('close', resolve))
  lazy.client.socket.pause()
  const text = new P.Common.Description('x'.repeat(90_000))
  const change = P.Account.AccountChange.Profile(P.Account.ProfileChange.Description(text))
  const { accountId } = ann
  for (let sent = 0; sent < 400; sent++) {
    await ann.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId, change }))
    ann.client.events.length = 0
  }
  lazy.client.socket.resume()
  await gone
  expect((await ann.call('AccountPing', ann.requester)).value).toBeGreaterThan(0)
})

test('simulates faults of responses, events and connections', async () => {
  const faults: Faults = {}
  server = await startTestServer({ faults })
  const ann = await server.newPerson('Ann')
  const ping = () => ann.call('AccountPing', ann.requester)

  faults.response = call => (call === 'AccountPing' ? { refuse: refuse.withUserMessage('Not now') } : undefined)
  await expect(ping()).rejects.toMatchObject({ is: 'Message' })
  faults.response = () => ({ delay: 50 })
  const start = performance.now()
  await ping()
  expect(performance.now() - start).toBeGreaterThan(45)

  faults.response = undefined
  faults.repeatEvents = true
  const change = P.Account.AccountChange.Profile(P.Account.ProfileChange.Status(P.Account.Status.Busy()))
  await ann.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: ann.accountId, change }))
  await vi.waitFor(() => expect(ann.client.events).toHaveLength(2))

  faults.response = () => ({ drop: true, close: true })
  await expect(ping()).rejects.toThrow('Connection closed')
  faults.refuseConnections = true
  await expect(server.connect()).rejects.toThrow()
})
