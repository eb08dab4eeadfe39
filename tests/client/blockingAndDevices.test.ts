import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useAuthStore } from '#client/session/auth.ts'
import { useDeviceStore } from '#client/stores/device.ts'
import { useModerationStore } from '#client/stores/moderation.ts'
import { startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf } from './client.ts'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
  await openClientOf(server, 'Ann')
})
afterAll(async () => {
  closeClient()
  await server.close()
})

test('a blocked account stays blocked until it is unblocked', async () => {
  const { accountId } = await server.newPerson('Troll')
  const { block, isBlocked, report, unblock } = useModerationStore()
  const { Entity, Location, Reason } = P.Moderation
  await block(Entity.AccountId(accountId))
  await vi.waitFor(() => expect(isBlocked(accountId)).toBe(true))
  await report(Entity.AccountId(accountId), Location.AccountId(accountId), Reason.Spam(), '')
  await unblock(Entity.AccountId(accountId))
  await vi.waitFor(() => expect(isBlocked(accountId)).toBe(false))
  await block(Entity.CatalogId(new P.Id.CatalogId(accountId.value)))
  expect(isBlocked(accountId)).toBe(false)
})

test('the device list has every signed-in device, and devices can be renamed', async () => {
  const store = useDeviceStore()
  await store.requestDevices()
  expect(store.devices.size).toBe(2)
  const { deviceId } = useAuthStore().requester!.identity
  await store.changeDevice(deviceId, P.Auth.DeviceChange.Name(new P.Common.Name('At home')))
  expect(store.getDevice(deviceId)?.name).toBe('At home')
})
