import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { startTestServer, type TestServer } from './testing.ts'

let server: TestServer
beforeAll(async () => void (server = await startTestServer()))
afterAll(() => server.close())

test('returns all unread notifications of the account, but only the newest of each group', async () => {
  const ann = await server.newPerson('Ann')
  const { AccountEvent, GroupEvent } = P.Notification.NotificationKind
  const accountId = ann.accountId
  const groupEvent = (id: number) => GroupEvent(new P.Group.GroupEvent({ groupId: new P.Id.GroupId(id) }))
  const kinds = [
    AccountEvent(new P.Account.AccountEvent({ accountId })),
    groupEvent(1),
    ...Array.from({ length: 350 }, () => groupEvent(2)),
  ]
  const { notifications } = server.data
  server.data.transaction(() => {
    for (const [at, kind] of kinds.entries()) {
      const id = new P.Id.NotificationId(at + 1)
      notifications.put([accountId.value, id.value], new P.Notification.Notification({ id, kind }))
    }
  })
  const newest = Array.from({ length: 300 }, (_, at) => 53 + at)
  for (const start of ['first', 'second']) {
    await ann.boot()
    const { values } = ann.baseline.unreadNotifications!.get(accountId)!
    expect(
      values.map(({ id }) => id!.value),
      start,
    ).toEqual([1, 2, ...newest])
  }
  expect(notifications.get([accountId.value, 52])!.read).toBeDefined()
})
