import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { PERMISSION_KINDS } from '#client/model/group/permissions.ts'
import type { Person } from '#server/testing.ts'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const POSTER = 1

/** Changes the role "Poster" of a group. */
function changeRole(who: Person, groupId: P.Id.GroupId, roleChange: P.Group.RoleChange) {
  const change = P.Group.GroupChange.Role(new P.Group.RoleEvent(new P.Id.RoleId(POSTER), roleChange))
  return who.call('GroupChangeGroup', new P.Group.ChangeGroupInput({ groupId, change }))
}
const permission = (page: Page, name: string) => page.getByRole('switch', { name, exact: true })
const isOn = (page: Page, name: string) => permission(page, name).isChecked()
const count = (page: Page) => page.locator('.settings-line', { hasText: 'Number of Permissions' }).textContent()
const sections = (page: Page) => page.locator('.group-role-section:visible').allTextContents()

test('permissions of a new role apply immediately in the open page of a member who gets it', async () => {
  const { owner, member, path } = await openGroupChat(site, ['Ada', 'Ben'])
  const members = path.replace('chat', 'members')
  const { page: ben } = await site.openAs(member, members)
  const { page: ada } = await site.openAs(owner, `${members}/roles/create`)
  await ada.getByLabel('Name').fill('Greeter')
  await ada.getByLabel('Name').press('Enter')
  await permission(ada, 'Create Members').click()
  await expect.poll(() => count(ada)).toMatch(/\D1$/)

  await ada.goto(members)
  await ada.locator('.member-component', { hasText: 'Ben' }).getByRole('combobox').click()
  await ada.getByRole('option', { name: 'Greeter' }).click()
  const invite = ben.getByRole('button', { name: 'Create Invitation' })
  await invite.waitFor()

  await ada.getByText('Roles', { exact: true }).click()
  const row = ada.locator('.group-role-preview', { hasText: 'Greeter' })
  await row.getByText('1 Member').waitFor()
  await row.click()
  await permission(ada, 'Create Members').click()
  await invite.waitFor({ state: 'detached' })
  await ada.getByRole('button', { name: 'Back' }).click()
  await ada.locator('.back-highlighted', { hasText: 'Greeter' }).getByText('0 Permissions').waitFor()
  expect([ada.consoleErrors, ben.consoleErrors]).toEqual([[], []])
})

test('a refused permission change is undone, and changes by other owners are kept', async () => {
  const { owner, groupId, path } = await openGroupChat(site, ['Olga', 'Gero'])
  const { page } = await site.openAs(owner, path.replace('chat', `members/roles/${POSTER}`))
  const before = await isOn(page, 'Audit Assets')
  site.refuse('GroupChangeGroup', 'Not now')
  await permission(page, 'Audit Assets').click()
  await page.getByText('Not now').waitFor()
  await expect.poll(() => isOn(page, 'Audit Assets')).toBe(before)
  site.resetFaults()

  const { GroupPermission, GroupPermissions, GroupPermissionSet } = P.Permission
  const permissions = GroupPermissions.Random(new GroupPermissionSet([GroupPermission.KitView()]))
  await changeRole(owner, groupId, P.Group.RoleChange.Permissions(permissions))
  await expect.poll(() => count(page)).toMatch(/\D1$/)
  expect([await isOn(page, 'View Kits'), await isOn(page, 'Send Chat Messages')]).toEqual([true, false])
  await permission(page, 'Audit Assets').click()
  await expect.poll(() => count(page)).toMatch(/\D2$/)
  await page.reload()
  expect([await isOn(page, 'View Kits'), await isOn(page, 'Audit Assets')]).toEqual([true, true])
})

test('permission changes by two owners at the same time are all kept and shown to both', async () => {
  const { owner, member, groupId, path } = await openGroupChat(site, ['Ines', 'Omar'])
  await owner.changeMember(groupId, member, P.Group.MemberChange.Role(new P.Id.RoleId(0)))
  const role = path.replace('chat', `members/roles/${POSTER}`)
  const [{ page: ines }, { page: omar }] = await Promise.all([site.openAs(owner, role), site.openAs(member, role)])
  const ofInes = ['Audit Assets', 'Create Assets', 'Edit Assets', 'Transfer Assets']
  const ofOmar = ['Audit Kits', 'Create Kits', 'Edit Kits', 'Transfer Kits']
  const all = [...ofInes, ...ofOmar]
  const on = (page: Page) => Promise.all(all.map(name => isOn(page, name)))

  let isFirst = true
  site.server.faults.response = call => {
    if (call !== 'GroupChangeGroup' || !isFirst) return
    isFirst = false
    return { drop: true }
  }
  await permission(ines, ofInes[0]!).click()
  await expect.poll(() => isOn(omar, ofInes[0]!)).toBe(true)
  for (const name of ofOmar) await permission(omar, name).click()
  await expect.poll(() => isOn(ines, ofOmar[3]!)).toBe(true)
  for (const name of ofInes.slice(1)) await permission(ines, name).click()
  await expect.poll(() => on(omar)).toEqual(all.map(() => true))
  await ines.reload()
  await permission(ines, ofInes[0]!).waitFor()
  expect(await on(ines)).toEqual(all.map(() => true))
})

test('a role with all permissions loses only the one switched off, and has all again when it is back on', async () => {
  const { owner, groupId, path } = await openGroupChat(site, ['Alma', 'Paul'])
  const { All } = P.Permission.GroupPermissions
  await changeRole(owner, groupId, P.Group.RoleChange.Permissions(All()))
  const { page } = await site.openAs(owner, path.replace('chat', `members/roles/${POSTER}`))
  const missing = () => {
    const { permissions } = site.server.data.groups.get(groupId.value)!.roles!.get(new P.Id.RoleId(POSTER))!
    if (!permissions?.IsOfKind('Random')) return permissions?.is
    const held = [...permissions.value].map(({ is }) => is)
    return PERMISSION_KINDS.filter(kind => !held.includes(kind))
  }
  await permission(page, 'Edit Kits').click()
  await expect.poll(missing).toEqual(['KitEdit'])
  await permission(page, 'Edit Kits').click()
  await expect.poll(missing).toBe('All')
  expect(page.consoleErrors).toEqual([])
})

test('members without permissions can view and search the permissions of a role, but not change them', async () => {
  const { member, path } = await openGroupChat(site, ['Rosa', 'Milo'])
  const { page } = await site.openAs(member, path.replace('chat', `members/roles/${POSTER}`))
  await page.getByText('Send Chat Messages').waitFor()
  expect([await page.getByRole('switch').count(), (await sections(page)).length]).toEqual([0, 22])
  await page.getByPlaceholder('Search...').fill('CHAT')
  await expect.poll(async () => (await sections(page)).length).toBe(1)
  await page.getByPlaceholder('Search...').fill('nonsense')
  await page.getByText('No results were found for "nonsense".').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('opening the page of a role marks its notifications as read', async () => {
  const { owner, member, groupId, path } = await openGroupChat(site, ['Nora', 'Otto'])
  const { GroupsChange, GroupNotificationPreferences, NotificationLevel, NotificationPreferences } = P.Account
  const level = new NotificationPreferences({ level: NotificationLevel.App() })
  const wish = new GroupNotificationPreferences([[P.ChangeKind.GroupChangeKind.RoleName(), level]])
  const change = P.Account.AccountChange.Groups(
    new P.Account.GroupsEvent(groupId, GroupsChange.NotificationPreferences(wish)),
  )
  const { accountId } = member
  await member.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId, change }))
  await changeRole(owner, groupId, P.Group.RoleChange.Name(new P.Common.Name('Writer')))
  const unread = async () => {
    await member.boot()
    const all = [...(member.baseline.unreadNotifications?.values() ?? [])].flatMap(({ values }) => values)
    return all.filter(({ kind }) => kind?.value.change?.is === 'Role').length
  }
  expect(await unread()).toBe(1)
  await site.openAs(member, path.replace('chat', `members/roles/${POSTER}`))
  await expect.poll(unread).toBe(0)
})
