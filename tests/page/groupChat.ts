/** Creates groups and fills their chats, for tests. */
import type { Page } from 'playwright-core'
import * as P from '#protocol'
import { buildDefaultGroup } from '#client/model/group/defaultGroup.ts'
import type { Person } from '#server/testing.ts'
import { sendMessageAs } from '../client/messages.ts'
import type { Site } from './browser.ts'

export async function createGroup(owner: Person, name = 'Garden') {
  const group = buildDefaultGroup(owner.accountId, name, '', P.Common.Visibility.Public())
  const change = P.Group.GroupChange.Create(group)
  const { groupId } = await owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ change }))
  return groupId!
}

/** Creates a group with an owner and a member. A name instead of a person creates a new user. */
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
    /** Sends each text as a separate message. */
    async write(who: Person, ...texts: string[]) {
      for (const text of texts) await sendMessageAs(who, groupId.value, text)
    },
  }
}

/** Locates the editor for new messages, in a wide or a narrow window. */
export const composerOf = (page: Page) =>
  page.locator('.message-composer [contenteditable=true], .mobile-message-field [contenteditable=true]')

/** Focuses the composer, after opening it in a narrow window. */
export async function focusComposer(page: Page) {
  await composerOf(page).waitFor({ state: 'attached' })
  const opener = page.getByRole('button', { name: 'Write something...' })
  if (await opener.isVisible()) await opener.click()
  await composerOf(page).click()
}
