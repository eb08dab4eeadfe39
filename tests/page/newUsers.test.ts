import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { mailedLinkParams } from '#server/testing.ts'
import { fillIn, useSite } from './browser.ts'

const site = useSite()

/** Signs up a new user in a new browser context, activates the account and opens the Find page. */
async function join(name: string) {
  const address = `${name.toLowerCase()}@example.org`
  const page = await site.open('/signUp')
  await fillIn(page, { Name: name, 'Email Address': address, Password: 'Correct-horse-1' })
  await page.keyboard.press('Enter')
  await page.waitForURL('**/mustActivate')
  await page.goto(`/activate?${await mailedLinkParams(site.server, address)}`)
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.waitForURL('**/find')
  return page
}

const dock = (page: Page, name: string) => page.getByRole('complementary').getByRole('button', { name })
const section = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Sections' }).getByRole('link', { name: new RegExp(`^${name}`) })
const tab = (page: Page, name: string) => page.getByRole('navigation', { name: 'Tabs' }).getByRole('link', { name })
const person = (page: Page, name: string) =>
  page.locator('.entity-search-result', { hasText: name }).getByRole('button')
const message = (page: Page, text: string) => page.locator('.message', { hasText: text })
async function compose(page: Page, text: string) {
  await page.locator('.message-composer .ProseMirror').click()
  await page.keyboard.type(text)
}
async function create(page: Page, kind: string) {
  await page.getByRole('button', { name: 'Create', exact: true }).click()
  await page.getByRole('dialog').getByText(kind).first().click()
}

test('two new users can chat in a group, change roles, remove a member and become friends', async () => {
  const [ada, ben] = await Promise.all([join('Ada'), join('Ben')])

  await ada.getByRole('button', { name: 'View All' }).click()
  await create(ada, 'A space for you')
  await ada.getByLabel('Name').fill('Garden')
  await ada.keyboard.press('Enter')
  await ada.waitForURL('**/chat')
  await compose(ada, 'Who waters today?')
  await ada.keyboard.press('Enter')

  await create(ada, 'Invitation')
  await ada.getByRole('combobox').click()
  await ada.getByRole('option', { name: 'Poster' }).click()
  await person(ada, 'Ben').click()
  await ada.getByRole('button', { name: 'Invite', exact: true }).click()
  await ada.waitForURL('**/members')
  await dock(ben, 'Garden').click()
  await ben.getByRole('button', { name: 'Accept' }).click()
  await ben.waitForURL('**/chat')
  await message(ben, 'Who waters today?').waitFor()
  await compose(ben, 'I do')
  await ben.keyboard.press('Enter')

  const row = ada.locator('.member-component', { hasText: 'Ben' })
  await row.getByRole('combobox').click()
  await ada.getByRole('option', { name: 'Reader' }).click()
  await row.getByRole('combobox').filter({ hasText: 'Reader' }).waitFor()
  await compose(ben, 'Not tomorrow')
  await ben.keyboard.press('Enter')
  await ben.getByRole('alert').filter({ hasText: "Your role in this group doesn't allow this." }).waitFor()
  await message(ben, 'Not tomorrow').waitFor()
  expect(ben.consoleErrors.splice(0)).toHaveLength(1)
  await section(ada, 'Chat').click()
  await message(ada, 'I do').waitFor()
  expect(await message(ada, 'Not tomorrow').count()).toBe(0)

  await section(ada, 'Members').click()
  await row.getByRole('button', { name: 'Remove' }).click()
  await ada.getByRole('dialog').getByRole('button', { name: 'Remove' }).click()
  await ben.waitForURL('**/find')
  await expect.poll(() => ben.locator('.docked-item').count()).toBe(1)

  await dock(ada, 'Ada').click()
  await section(ada, 'Friends').click()
  await ada.getByText('No Friends Yet').waitFor()
  const createRequest = ada.getByRole('button', { name: 'Send Friend Request' })
  await createRequest.click()
  await person(ada, 'Ben').click()
  expect(await createRequest.count()).toBe(0)
  await ada.getByRole('button', { name: 'Send', exact: true }).click()
  await ada.waitForURL('**/friends/outbound')

  await dock(ben, 'Ben').click()
  await section(ben, 'Notifications').click()
  await ben.locator('.notification-component--unread', { hasText: 'Ada' }).first().click()
  await tab(ben, 'Invites Received').click()
  await ben.getByRole('button', { name: 'Accept' }).click()
  await ben.getByText('No Requests').waitFor()
  for (const page of [ada, ben]) {
    await tab(page, 'Friends').click()
    await page.getByText('Friends Since').waitFor()
    await page.reload()
    await page.getByText('Friends Since').waitFor()
  }
  // Opening the friends page marks its notifications as read, but not the one about the removal from the group.
  await section(ben, 'Notifications').click()
  await ben.locator('.notification-component--read', { hasText: 'Ada invited you' }).waitFor()
  await ben.getByRole('button', { name: 'Mark as Read' }).click()
  await ben.getByText('All Caught Up').waitFor()
  await ben.reload()
  await ben.getByText('All Caught Up').waitFor()
  expect([ada.consoleErrors, ben.consoleErrors]).toEqual([[], []])
})
