import { afterAll, beforeAll, expect, test } from 'vitest'
import { useAccountStore } from '#client/stores/account.ts'
import { useAuthStore } from '#client/stores/auth.ts'
import { startTestServer, type TestServer } from '#server/testing.ts'
import { closeClient, openClientOf } from './client.ts'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(async () => {
  closeClient()
  await server.close()
})

test('signs in', async () => {
  const { router } = await openClientOf(server, 'Mira')
  expect(useAuthStore().requester).not.toBeNull()
  expect(router.currentRoute.value.name).toBe('account:find')
  expect(useAccountStore().activeProfile?.name).toBe('Mira')
})
