import { expect, test } from 'vitest'
import * as P from '#protocol'
import { pathOf, useSite } from './browser.ts'
import { createGroup } from './groupChat.ts'

const site = useSite()

test('the More menu sets theme and status, creates and switches profiles, and signs out', async () => {
  const { page } = await site.openAs('Ada', '/me/settings')
  const more = page.locator('.main-navigation-item', { hasText: 'More' })
  const drawer = page.locator('.account-drawer-main')

  await more.click()
  await drawer.getByText('Appearance').click()
  await page.getByText('Dark Mode').click()
  await page.waitForSelector('body[data-dark-mode=true]')
  await page.reload()
  await page.waitForSelector('body[data-dark-mode=true] .app-wrapper')

  await more.click()
  await page.click('.appear-as__option--busy')
  await drawer.waitFor({ state: 'detached' })

  // A wrong choice can be corrected before its response arrives.
  site.server.faults.response = () => ({ delay: 1000 })
  for (const kind of ['offline', 'busy']) {
    await more.click()
    await page.click(`.appear-as__option--${kind}`)
    await drawer.waitFor({ state: 'detached' })
  }
  site.accept()
  await page.reload()
  await more.click()
  await page.waitForSelector('.appear-as__option--busy.appear-as__option--active')
  await drawer.getByText('Create Profile').click()
  await page.keyboard.type('  ')
  expect(await page.locator('.create-account-wizard [type=submit]').count()).toBe(0)
  await page.keyboard.type('Second')
  await page.keyboard.press('Enter')
  await page.locator('.create-account-wizard').waitFor({ state: 'detached' })

  await more.click()
  await page.locator('.account-drawer-profile', { hasText: 'Second' }).click()
  await more.click()
  await page.locator('.account-drawer-profile--active', { hasText: 'Second' }).waitFor()
  await drawer.getByText('Sign Out').click()
  await page.waitForURL('**/signIn')
  expect(page.problems).toEqual([])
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

  await owner.changeMember(groupId, guest, Removed())
  await prompt.waitFor({ state: 'detached' })
  await page.waitForURL('**/find')
  expect(await page.locator('.docked-item').count()).toBe(1)
  expect(pathOf(page)).toBe('/find')
  expect(page.problems).toEqual([])
})
