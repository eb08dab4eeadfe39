import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { pathOf, useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()

const rows = (page: Page, name = '') => page.locator('.member-component', { hasText: name })
const roleOf = (page: Page, name: string) => rows(page, name).getByRole('combobox')
const confirm = (page: Page, action: string) => page.getByRole('dialog').getByRole('button', { name: action }).click()

async function openMembers(people: [string, string], who: 0 | 1 = 0) {
  const chat = await openGroupChat(site, people)
  const path = chat.path.replace('chat', 'members')
  const { page } = await site.openAs([chat.owner, chat.member][who]!, path)
  await rows(page, people[0]).waitFor()
  await rows(page, people[1]).waitFor()
  return { ...chat, page, path }
}

test('an owner can sort and search the members, change their roles and remove them', async () => {
  const { page } = await openMembers(['Ada', 'Ben'])
  const headings = () => page.locator('.group-members h2').allTextContents()
  expect(await headings()).toEqual(['Online'])

  await page
    .getByTitle('Sort by...')
    .or(page.getByRole('button', { name: 'Sort by...' }))
    .click()
  await page.getByRole('button', { name: 'Role', exact: true }).click()
  expect(await headings()).toEqual(['Owner', 'Poster'])
  const search = page.getByPlaceholder('Search...')
  await search.fill('POST')
  await expect.poll(headings).toEqual(['Poster'])
  await search.fill('nobody')
  await page.getByText('No results were found for "nobody".').waitFor()
  await search.fill('')

  await roleOf(page, 'Ben').click()
  await page.getByRole('option', { name: 'Reader' }).click()
  await expect.poll(headings).toEqual(['Owner', 'Reader'])
  expect(page.consoleErrors).toEqual([])

  // The last owner can't take another role: the choice is undone, and the reason is shown.
  await roleOf(page, 'Ada').click()
  await page.getByRole('option', { name: 'Reader' }).click()
  await page.getByText('A group needs an owner.').waitFor()
  expect(await roleOf(page, 'Ada').textContent()).toContain('Owner')

  await rows(page, 'Ben').getByRole('button', { name: 'Remove' }).click()
  await page.getByText('Are you sure you want to remove Ben from Garden?').waitFor()
  await confirm(page, 'Remove')
  await rows(page, 'Ben').waitFor({ state: 'detached' })
  await page.getByRole('dialog').waitFor({ state: 'detached' })
})

test('members without the permission to change others can only view the list and leave the group', async () => {
  const { page } = await openMembers(['Olga', 'Gero'], 1)
  expect(await roleOf(page, 'Olga').isDisabled()).toBe(true)
  expect(
    await rows(page)
      .getByRole('button', { name: /Remove|Leave/ })
      .count(),
  ).toBe(1)
  await rows(page, 'Gero').getByRole('button', { name: 'Leave' }).click()
  await page.getByText('Leave Garden').waitFor()
  await confirm(page, 'Leave')
  await page.waitForURL('**/find')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  expect(page.consoleErrors).toEqual([])
})

test('the last member is warned that leaving deletes the group, which also ends its invitations', async () => {
  const { page, groupId, member, owner, path } = await openMembers(['Uma', 'Vic'])
  const invited = P.Group.MemberChange.Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) }))
  const guest = await site.server.newPerson('Wim')
  await owner.changeMember(groupId, guest, invited)
  const { page: guestPage } = await site.openAs(guest, path)
  await guestPage.getByRole('dialog').getByText('Garden').first().waitFor()

  await rows(page, 'Uma').getByRole('button', { name: 'Leave' }).click()
  const warning = page.getByRole('dialog').getByText('the group and everything in it')
  await confirm(page, 'Leave')
  await page.getByText('Make somebody else an owner first.').waitFor()
  expect(await warning.count()).toBe(0)
  await member.changeMember(groupId, member, P.Group.MemberChange.Left())
  await warning.waitFor()
  await confirm(page, 'Leave')
  for (const left of [page, guestPage]) {
    await left.waitForURL('**/find')
    await left.getByRole('dialog').waitFor({ state: 'detached' })
  }
  expect(guestPage.consoleErrors).toEqual([])
})

test('the profile card of a new member shows changes made before joining', async () => {
  const { page, groupId, owner } = await openMembers(['Yara', 'Zeno'])
  const guest = await site.server.newPerson('Ayo')
  const { Accepted, Invited } = P.Group.MemberChange
  await owner.changeMember(groupId, guest, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await rows(page, 'Ayo').waitFor()

  const change = P.Account.AccountChange.Profile(
    P.Account.ProfileChange.Description(new P.Common.Description('Grows figs')),
  )
  const { accountId } = guest
  await guest.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId, change }))
  await guest.changeMember(groupId, guest, Accepted())
  await rows(page, 'Ayo').getByText('Ayo').click()
  await page.getByRole('dialog').getByText('Grows figs').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('a role can be created, edited and deleted', async () => {
  const { page, path } = await openMembers(['Rosa', 'Milo'])
  await page.getByText('Roles', { exact: true }).click()
  await page.getByRole('button', { name: 'Create Role' }).click()
  const [name, description] = [page.getByLabel('Name'), page.getByLabel('Description')]
  const create = page.locator('.role-form').getByRole('button', { name: 'Create' })
  await name.fill('   ')
  expect(await create.isDisabled()).toBe(true)
  await name.fill(' Head gardener ')
  await name.press('Enter')

  await page.locator('.tab-container').getByText('Head gardener', { exact: true }).first().waitFor()
  const role = pathOf(page)
  expect(role).toMatch(new RegExp(`^${path}/roles/\\d+$`))
  await page.getByRole('button', { name: 'Edit' }).click()
  await name.fill('Captain')
  await description.fill('Waters the plants')
  await page.locator('.role-form').getByRole('button', { name: 'Edit' }).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.locator('.tab-container').getByText('Captain', { exact: true }).first().waitFor()
  await page.reload()
  await page.getByRole('button', { name: 'Edit' }).click()
  expect([await name.inputValue(), await description.inputValue()]).toEqual(['Captain', 'Waters the plants'])
  await page.keyboard.press('Escape')

  await page.getByRole('button', { name: 'Delete' }).click()
  await confirm(page, 'Delete')
  await page.waitForURL(`**${path}/roles`)
  await page.goto(`${path}/roles/0`)
  const inUse = page.getByRole('button', { name: 'Delete', description: 'A role cannot be deleted if it is in use.' })
  await inUse.waitFor()
  expect(await inUse.isDisabled()).toBe(true)
  expect(page.consoleErrors).toEqual([])
})

test('a member who is removed from a group sees one message, and the group card closes', async () => {
  const { owner, member, groupId, path } = await openGroupChat(site)
  const { page } = await site.openAs(member, path)
  await page.getByRole('button', { name: 'Group', exact: true }).click()
  await page.getByRole('dialog').getByText('Visibility').waitFor()
  await owner.changeMember(groupId, member, P.Group.MemberChange.Removed())
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.waitForURL('**/find')
  expect(await page.getByText('You are no longer a member of this group.').count()).toBe(1)
  expect(page.consoleErrors).toEqual([])
})

test.each([
  ['their role no longer allows it', P.Group.MemberChange.Role(new P.Id.RoleId(1)), "Your role in this group doesn't"],
  ['they were removed', P.Group.MemberChange.Removed(), 'You are no longer a member of this group.'],
])('members can still copy their unsaved group description when %s', async (_, change, told) => {
  const { owner, member, groupId, path } = await openGroupChat(site)
  await owner.changeMember(groupId, member, P.Group.MemberChange.Role(new P.Id.RoleId(0)))
  const { page } = await site.openAs(member, path)
  await page.getByRole('button', { name: 'Group', exact: true }).click()
  const field = page.getByRole('dialog').getByLabel('Description')
  await field.pressSequentially('Roses')
  await owner.changeMember(groupId, member, change)
  await page.getByText(told).waitFor()
  await expect.poll(() => field.getAttribute('readonly')).not.toBeNull()
  expect(await field.inputValue()).toBe('Roses')
})
