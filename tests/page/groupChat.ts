/** For tests of groups: they are created, and two people have a chat with as much written in it as wanted. */
import type { Page } from 'playwright-core'
import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import type { Person } from '#server/testing.ts'
import { write } from '../client/people.ts'
import type { Site } from './browser.ts'

export async function createGroup(owner: Person, name = 'Garden') {
  const group = buildDefaultGroup(owner.accountId, name, '', P.Common.Visibility.Public())
  const change = P.Group.GroupChange.Create(group)
  const { groupId } = await owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ change }))
  return groupId!
}

/** Names stand for newcomers. */
export async function openGroupChat({ server }: Site, people: [Person | string, Person | string] = ['Ada', 'Ben']) {
  const [owner, member] = await Promise.all(
    people.map(who => (typeof who === 'string' ? server.newPerson(who) : who)) as [Promise<Person>, Promise<Person>],
  )
  const groupId = await createGroup(owner)
  const { Accepted, Invited } = P.Group.MemberChange
  await owner.changeMember(groupId, member, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await member.changeMember(groupId, member, Accepted())

  return {
    owner,
    member,
    groupId,
    path: `/groups/${groupId.value}/chat`,
    /** Each text is a message of its own. */
    async write(who: Person, ...texts: string[]) {
      for (const text of texts) await write(who, groupId.value, text)
    },
  }
}

/** Where messages are written, in a wide window or a narrow one. */
export const composerOf = (page: Page) =>
  page.locator('.message-composer [contenteditable=true], .mobile-message-field [contenteditable=true]')

/** Puts the caret there; a narrow window opens its field first. */
export async function startWriting(page: Page) {
  await composerOf(page).waitFor({ state: 'attached' })
  const opener = page.getByRole('button', { name: 'Write something...' })
  if (await opener.isVisible()) await opener.click()
  await composerOf(page).click()
}
