/** For tests of a chat: a group of two people, with as much written in it as wanted. */
import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import type { Person } from '#server/testing.ts'
import type { Site } from './browser.ts'

const { Element, ElementKind, Elements } = P.Display
const element = (kind: P.Display.ElementKind) => new Element({ kind })
const elements = (kind: P.Display.ElementKind) => new Elements([element(kind)])

/** A message of one line. */
export const line = (text: string) =>
  element(
    ElementKind.Root(elements(ElementKind.Block(elements(ElementKind.Text(new P.TorvelRuntime.TorvelString(text)))))),
  )

/** Names stand for newcomers. */
export async function openGroupChat({ server }: Site, people: [Person | string, Person | string] = ['Ada', 'Ben']) {
  const [owner, member] = await Promise.all(
    people.map(who => (typeof who === 'string' ? server.newPerson(who) : who)) as [Promise<Person>, Promise<Person>],
  )
  const group = buildDefaultGroup(owner.accountId, 'Garden', '', P.Common.Visibility.Public())
  const create = P.Group.GroupChange.Create(group)
  const { groupId } = await owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ change: create }))
  const join = (who: Person, change: P.Group.MemberChange) =>
    who.call('GroupChangeMember', new P.Group.ChangeMemberInput({ groupId, memberAccountId: member.accountId, change }))
  await join(owner, P.Group.MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await join(member, P.Group.MemberChange.Accepted())

  return {
    owner,
    member,
    path: `/groups/${groupId!.value}/chat`,
    /** Each text is a message of its own. */
    async write(who: Person, ...messages: (string | P.Display.Element)[]) {
      for (const content of messages) {
        const message = new P.Chat.Message({
          accountId: who.accountId,
          element: typeof content === 'string' ? line(content) : content,
          state: P.Common.State.Active(),
        })
        const change = P.Chat.MessageChange.Create(message)
        const input = new P.Group.ChangeMessageInput({ groupId, messageId: new P.Id.MessageId(0), change })
        await who.call('GroupChangeMessage', input)
      }
    },
  }
}
