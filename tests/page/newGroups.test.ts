import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { pathOf, useSite } from './browser.ts'
import { createGroup } from './groupChat.ts'

const site = useSite()

async function create(page: Page, kind: string) {
  await page.locator('.qam__trigger').click()
  await page.locator('.qam-item-button', { hasText: kind }).click()
}
const send = (page: Page) => page.locator('.form-wrapper').getByRole('button', { name: 'Create' }).click()
/** Waits until a closed dialog has faded out. */
const closed = (page: Page) => page.locator('.overlay').waitFor({ state: 'detached' })
const choose = async (page: Page, field: string, option: string) => {
  await page.getByRole('combobox', { name: field }).click()
  await page.getByRole('option', { name: option }).click()
}

test('a new group is added to a list, and created only once when adding it fails at first', async () => {
  const { page } = await site.openAs('Ada', '/groups')
  for (const name of ['Work', 'Play']) {
    await create(page, 'Group List')
    await page.getByLabel('Name').fill(` ${name} `)
    await page.keyboard.press('Enter')
    await closed(page)
  }
  expect(await page.locator('.gallery-page-list h4:visible').allTextContents()).toEqual(['Work', 'Play', 'Unlisted'])
  await page.locator('.gallery-page-list', { hasText: 'Work' }).getByRole('button', { name: 'Edit' }).click()
  await page.getByLabel('Name').fill('Office')
  await page.keyboard.press('Enter')
  await page.getByRole('heading', { name: 'Office' }).waitFor()
  await closed(page)

  await create(page, 'A space for you')
  await page.getByLabel('Name').fill('Garden')
  await choose(page, 'Group List', 'Play')
  expect(page.consoleErrors).toEqual([])
  site.refuse('AccountChangeAccount', 'Not now.')
  await send(page)
  await page.getByText('Not now.').waitFor()
  site.resetFaults()
  await send(page)
  await closed(page)
  expect(pathOf(page)).toMatch(/^\/groups\/\d+\/chat$/)

  await page.goto('/groups')
  const list = page.locator('.gallery-page-list', { hasText: 'Play' })
  await list.getByText('Garden').waitFor()
  expect(await page.locator('.profile-preview').count()).toBe(1)
})

test('invited users can accept or decline a group invitation', async () => {
  const { page: ada } = await site.openAs('Olga', '/groups')
  const guests = await Promise.all(['Ben', 'Cleo'].map(name => site.openAs(name, '/find')))
  await create(ada, 'A space for you')
  await ada.getByLabel('Name').fill('Workshop')
  await send(ada)
  await ada.waitForURL('**/chat')
  for (const name of ['Ben', 'Cleo']) {
    await create(ada, 'Invitation')
    await choose(ada, 'Invite as', 'Reader')
    const invite = ada.getByRole('button', { name: 'Invite', exact: true })
    expect(await invite.isDisabled()).toBe(true)
    expect(await ada.locator('.entity-search-result', { hasText: 'Olga' }).count()).toBe(0)
    await ada.locator('.entity-search-result', { hasText: name }).getByRole('button').click()
    await invite.click()
    await ada.waitForURL('**/members')
  }
  const [ben, cleo] = [guests[0]!.page, guests[1]!.page]
  for (const [page, answer] of [
    [ben, 'Accept'],
    [cleo, 'Decline'],
  ] as const) {
    await page.locator('.profile-preview', { hasText: 'Workshop' }).click()
    await page.getByText("You've been invited to join").waitFor()
    await page.getByRole('button', { name: answer }).click()
    await closed(page)
  }
  await ben.waitForURL('**/chat')
  await cleo.getByText('No Groups').waitFor()
  expect(pathOf(cleo)).toBe('/find')
  expect([ada.consoleErrors, ...guests.map(({ page }) => page.consoleErrors)]).toEqual([[], [], []])
})

test('an invited user sees a prompt to join the group, and leaves its page when removed', async () => {
  const [owner, guest] = [await site.server.newPerson('Olga'), await site.server.newPerson('Gero')]
  const groupId = await createGroup(owner)
  const { page } = await site.openAs(guest, `/groups/${groupId.value}/members/roles/create`)
  await page.getByText('Group Not Found').waitFor()

  const { Invited, Removed } = P.Group.MemberChange
  await owner.changeMember(groupId, guest, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(0) })))
  const prompt = page.getByRole('dialog')
  await prompt.waitFor()
  expect(await prompt.count()).toBe(1)
  await page.keyboard.press('Escape')
  await prompt.waitFor({ state: 'detached' })
  await page.locator('.dock').getByRole('button', { name: 'Garden' }).click()
  await prompt.waitFor()
  // Text typed for the chat behind the prompt doesn't accept the invitation.
  await page.keyboard.type('Hi all')
  await page.keyboard.press('Enter')
  expect(site.server.data.groups.get(groupId.value)!.members!.get(guest.accountId)!.state!.is).toBe('Invited')

  await owner.changeMember(groupId, guest, Removed())
  await prompt.waitFor({ state: 'detached' })
  await page.waitForURL('**/find')
  expect(await page.locator('.docked-item').count()).toBe(1)
  expect(pathOf(page)).toBe('/find')
  expect(page.consoleErrors).toEqual([])
})

test('the Find page offers to create a first group, whose pages show its name', async () => {
  const { page } = await site.openAs('Noa', '/find')
  await page.getByRole('button', { name: 'Create Group' }).click()
  await page.getByLabel('Name').fill('Garden')
  await send(page)
  await closed(page)
  for (const section of ['chat', 'members']) {
    await page.click(`.section-nav a[href$=${section}]`)
    await page.waitForURL(`**/${section}`)
    expect(await page.locator('.group-title').textContent()).toBe('Garden')
  }
  expect(page.consoleErrors).toEqual([])
})

test('a new group opens even if the browser went back while its form was open', async () => {
  const { page } = await site.openAs('Ida', '/groups')
  await page.click('#navigation_Find a')
  await page.getByRole('button', { name: 'Create Group' }).click()
  await page.getByLabel('Name').fill('Garden')
  await page.goBack()
  await page.waitForURL('**/groups')
  await send(page)
  await page.waitForURL('**/chat')
})
