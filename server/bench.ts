/** Part of `npm run bench`: measures the local server with 200 connections that all send and receive messages. */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import * as P from '#protocol'
import { Person, spawnServer } from './testing.ts'

const CONNECTIONS = 200
const SECONDS = 5

const folder = mkdtempSync(join(tmpdir(), 'mirevo-bench-'))
const server = await spawnServer(folder)
const people: Person[] = []
for (let first = 0; first < CONNECTIONS; first += 20) {
  const some = Array.from({ length: 20 }, (_, at) => Person.signUp(server, `Person${first + at}`))
  people.push(...(await Promise.all(some)))
}
console.table({
  'groups of 10': await measure(10),
  'one group of 200': await measure(CONNECTIONS),
  // With a single writer, each message has its own commit. This shows the cost of one message.
  'groups of 10, one call at a time': await measure(10, 1),
  'one group of 200, one call at a time': await measure(CONNECTIONS, 1),
})
server.child.kill('SIGKILL')
rmSync(folder, { recursive: true, force: true })
process.exit()

async function measure(groupSize: number, atOnce = CONNECTIONS) {
  const writers: [Person, P.Id.GroupId][] = []
  for (let first = 0; first < CONNECTIONS; first += groupSize) {
    const members = people.slice(first, first + groupSize)
    const groupId = await newGroup(members)
    writers.push(...members.map((person): [Person, P.Id.GroupId] => [person, groupId]))
  }
  for (const { client } of people) client.events.length = 0

  const waits: number[] = []
  let received = 0
  const begin = performance.now()
  await Promise.all(
    writers.slice(0, atOnce).map(async ([person, groupId]) => {
      while (performance.now() < begin + SECONDS * 1000) {
        const start = performance.now()
        await write(person, groupId)
        waits.push(performance.now() - start)
        received += person.client.events.splice(0).length
      }
    }),
  )
  // The last responses arrive after the time limit.
  const seconds = (performance.now() - begin) / 1000
  for (const { client } of people) received += client.events.splice(0).length
  waits.sort((a, b) => a - b)
  const wait = (part: number) => `${waits[Math.floor((waits.length - 1) * part)]!.toFixed(1)} ms`
  return {
    'messages/s': Math.round(waits.length / seconds),
    'events/s': Math.round(received / seconds),
    'median wait': wait(0.5),
    '99 of 100 within': wait(0.99),
  }
}

async function newGroup([owner, ...others]: Person[]) {
  const role = new P.Group.Role({ permissions: P.Permission.GroupPermissions.All() })
  const roleId = new P.Id.RoleId(0)
  const group = new P.Group.Group({
    profile: new P.Group.Profile({ name: new P.Common.Name('Everybody') }),
    roles: new P.Group.Roles([[roleId, role]]),
  })
  const creation = new P.Group.ChangeGroupInput({ change: P.Group.GroupChange.Create(group) })
  const { groupId } = await owner!.call('GroupChangeGroup', creation)
  for (const person of others) {
    const invited = P.Group.MemberChange.Invited(new P.Group.Member({ roleId }))
    const accepted = P.Group.MemberChange.Accepted()
    await owner!.changeMember(groupId, person, invited)
    await person.changeMember(groupId, person, accepted)
  }
  return groupId!
}

function write(person: Person, groupId: P.Id.GroupId) {
  const kind = P.Display.ElementKind.Text(new P.TorvelRuntime.TorvelString('Hello everybody, how are you today?'))
  const change = P.Chat.MessageChange.Create(new P.Chat.Message({ element: new P.Display.Element({ kind }) }))
  return person.changeMessage(groupId, 0, change)
}
