import type { ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import * as P from '#protocol'
import { Person, spawnServer, TestClient } from './testing.ts'

const folder = mkdtempSync(join(tmpdir(), 'mirevo-killed-'))
const children: ChildProcess[] = []
afterAll(() => {
  for (const child of children) child.kill('SIGKILL')
  rmSync(folder, { recursive: true, force: true })
})

async function start() {
  const server = await spawnServer(folder)
  children.push(server.child)
  return server
}

test('keeps every confirmed message when the server is killed', { timeout: 30_000 }, async () => {
  const server = await start()
  const ann = await Person.signUp(server, 'Ann')
  const role = new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })
  const group = new P.Group.Group({
    profile: new P.Group.Profile({ name: new P.Common.Name('Diary') }),
    roles: new P.Group.Roles([[new P.Id.RoleId(0), role]]),
  })
  const creation = new P.Group.ChangeGroupInput({ change: P.Group.GroupChange.Create(group) })
  const { groupId } = await ann.call('GroupChangeGroup', creation)

  const confirmed: number[] = []
  const write = async () => {
    const text = P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString('Dear diary'))
    const message = new P.Chat.Message({ element: new P.Display.Element({ kind: text }) })
    const change = P.Chat.MessageChange.Create(message)
    const { change: made } = await ann.changeMessage(groupId, 0, change)
    const { change: inChat } = made!.value as P.Chat.ChatEvent
    const { value: event } = inChat.value as P.Chat.MessagesChange
    confirmed.push((event as P.Chat.MessageEvent).messageId.value)
  }
  const writers = Array.from({ length: 20 }, async () => {
    for (;;) await write()
  })
  while (confirmed.length < 500) await new Promise(resolve => setTimeout(resolve, 5))
  server.child.kill('SIGKILL')
  await Promise.allSettled(writers)

  const client = await TestClient.open((await start()).port)
  const all = new P.Group.GetMessagesInput({ groupId, boundary: P.Data.Boundary.All(), requester: ann.requester })
  const kept = (await client.call('GroupGetMessages', all)).values.map(({ id }) => id!.value)
  expect(kept).toEqual(kept.map((_, at) => at))
  expect(kept).toEqual(expect.arrayContaining(confirmed))
})
