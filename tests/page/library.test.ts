import { expect, test } from 'vitest'
import { refuse } from '#server/refusal.ts'
import * as P from '#protocol'
import { pathOf, useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()

test('a new user gets an empty library with a link to the marketplace', async () => {
  const { page } = await site.openAs('Nora', '/library')
  await page.getByText('This library is empty!').waitFor()
  await page.getByRole('button', { name: 'View Marketplace' }).click()
  await page.waitForURL('**/marketplace/experiences')
  await page.getByText('Coming Soon').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('the reason for a refused library is shown only once', async () => {
  const person = await site.server.newPerson('Lia')
  site.refuse('CommerceChangeLibrary', 'No library today')
  const { page } = await site.openAs(person, '/library')
  const reason = page.getByText('No library today')
  await reason.first().waitFor()
  await page.getByRole('link', { name: 'Find' }).click()
  await page.waitForURL('**/find')
  expect(await reason.count()).toBe(1)
})

test('a library whose creation was interrupted by a lost connection is created after reconnecting', async () => {
  const { page } = await site.openAs('Lou')
  site.server.faults.response = call => {
    if (call !== 'CommerceChangeLibrary') return
    site.resetFaults()
    site.server.dropConnections()
    return { refuse: refuse.withUserMessage('Nobody hears this') }
  }
  await page.goto('/library')
  await page.getByText('This library is empty!').waitFor()
})

test('the open page of a group library shows or creates it as soon as the user gets the permission', async () => {
  const { owner, member, groupId, path } = await openGroupChat(site, ['Olga', 'Mats'])
  const { GroupPermission, GroupPermissions, GroupPermissionSet } = P.Permission
  const grant = (...held: P.Permission.GroupPermission[]) => {
    const permissions = P.Group.RoleChange.Permissions(GroupPermissions.Random(new GroupPermissionSet(held)))
    const change = P.Group.GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(1), permissions))
    return owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId, change }))
  }
  const library = path.replace('chat', 'library')
  const guest = await site.server.newPerson('Gita')
  const { Accepted, Invited } = P.Group.MemberChange
  await owner.changeMember(groupId, guest, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(0) })))
  const [{ page: mats }, { page: gita }] = await Promise.all([
    site.openAs(member, library),
    site.openAs(guest, library),
  ])
  await mats.getByText('No Library').waitFor()
  await grant()
  for (const page of [mats, gita]) await page.getByText('Not Allowed').waitFor()

  await guest.changeMember(groupId, guest, Accepted())
  await gita.getByText('This library is empty!').waitFor()
  await grant(GroupPermission.LibraryView())
  await mats.getByText('This library is empty!').waitFor()
  expect([mats.consoleErrors, gita.consoleErrors]).toEqual([[], []])

  const other = await openGroupChat(site, [owner, member])
  await mats.goto(other.path.replace('chat', 'library'))
  await mats.getByText('No Library').waitFor()
  await owner.changeMember(other.groupId, member, P.Group.MemberChange.Role(new P.Id.RoleId(0)))
  await mats.getByText('This library is empty!').waitFor()
})

test('a group library is visible only to members whose role allows it', async () => {
  const chat = await openGroupChat(site)
  const path = chat.path.replace('chat', 'library')
  const { page: others } = await site.openAs(chat.member, path)
  await others.getByText('No Library').waitFor()

  const { page } = await site.openAs(chat.owner, path)
  await page.getByText('This library is empty!').waitFor()
  // The new library appears in the member's open page, and again after a reload.
  await others.getByText('This library is empty!').waitFor()
  await others.reload()
  await others.getByText('This library is empty!').waitFor()
  await others.getByRole('button', { name: 'View Marketplace' }).click()
  await others.waitForURL('**/marketplace/experiences')
  expect(pathOf(others)).toBe(path.replace('library', 'marketplace/experiences'))

  await others.goto(path)
  await others.getByText('This library is empty!').waitFor()
  const nothing = P.Permission.GroupPermissions.Random(new P.Permission.GroupPermissionSet())
  const role = new P.Group.RoleEvent(new P.Id.RoleId(1), P.Group.RoleChange.Permissions(nothing))
  const change = P.Group.GroupChange.Role(role)
  await chat.owner.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId: chat.groupId, change }))
  await others.getByText('You do not have permission to view these libraries').waitFor()
  expect([...page.consoleErrors, ...others.consoleErrors]).toEqual([])
})
