import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(() => server.close())

test('a newcomer signs up, activates through the mail, signs in, boots and pings', async () => {
  const ann = await server.newPerson('Ann')
  expect([...ann.baseline.accountMap!.keys()]).toEqual([ann.accountId])
  expect(ann.baseline.device!.token).toEqual(ann.requester.token)
  expect((await ann.call('AccountPing', ann.requester)).value).toBeGreaterThan(0)
})
