import { afterAll, beforeAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { type Person, startTestServer, type TestServer } from './testing.ts'

const { Boundary, Count } = P.Data
const { Element, ElementKind } = P.Display
const MESSAGES = 60

let server: TestServer
let ann: Person
let ben: Person
let groupId: P.Id.GroupId

const text = (length: number) =>
  new Element({ kind: ElementKind.Text(new P.TorvelRuntime.TorvelString('x'.repeat(length))) })

/** Creates a group in which Ann has written long messages that Ben hasn't read. */
beforeAll(async () => {
  server = await startTestServer()
  ann = await server.newPerson('Ann')
  ben = await server.newPerson('Ben')
  const roleId = new P.Id.RoleId(0)
  const role = new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })
  const profile = new P.Group.Profile({ name: new P.Common.Name('Novels') })
  const group = new P.Group.Group({ profile, roles: new P.Group.Roles([[roleId, role]]) })
  const creation = new P.Group.ChangeGroupInput({ change: P.Group.GroupChange.Create(group) })
  groupId = (await ann.call('GroupChangeGroup', creation)).groupId!
  await ann.changeMember(groupId, ben, P.Group.MemberChange.Invited(new P.Group.Member({ roleId })))
  await ben.changeMember(groupId, ben, P.Group.MemberChange.Accepted())
  for (let id = 0; id < MESSAGES; id++) {
    const change = P.Chat.MessageChange.Create(new P.Chat.Message({ element: text(99_000) }))
    await ann.changeMessage(groupId, 0, change)
  }
})
afterAll(() => server.close())

test('doesn’t include message texts in notifications', async () => {
  await ben.boot()
  const unread = ben.baseline.unreadNotifications!
  expect(unread.get(ben.accountId)!.values.length).toBeGreaterThanOrEqual(MESSAGES)
  const buffer = new P.TorvelRuntime.Buffer()
  unread.Write(buffer)
  expect(buffer.toBytes().length).toBeLessThan(MESSAGES * 500)
})

test('limits a long response to the latest messages, and handles many such requests at once', async () => {
  const ask = async (boundary: P.Data.Boundary) => {
    const { values } = await ben.call('GroupGetMessages', new P.Group.GetMessagesInput({ groupId, boundary }))
    return values.map(({ id }) => id!.value)
  }
  const responses = await Promise.all(Array.from({ length: 12 }, () => ask(Boundary.Last(new Count(MESSAGES)))))
  const fitting = Math.ceil((4 * 1024 * 1024) / 99_100)
  const latest = Array.from({ length: fitting }, (_, at) => MESSAGES - fitting + at)
  expect(responses).toEqual(responses.map(() => latest))
  expect(await ask(Boundary.Range(new P.Data.Range(new P.Data.Start(0), new P.Data.End(latest[0]!))))).toEqual(
    Array.from({ length: latest[0]! }, (_, id) => id),
  )
})
