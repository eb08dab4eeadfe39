import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import type { Person } from '#server/testing.ts'
import { pathOf, useSite } from './browser.ts'

const { FriendAcceptance, FriendChange, FriendId, InviteRole } = P.Account
const site = useSite()
const ask = (who: Person, whom: Person) =>
  who.changeFriend(FriendId.AccountId(whom.accountId), FriendChange.Invited(InviteRole.Sender()))
const row = (page: Page, name: string) => page.locator('.profile-row', { hasText: name })
const sections = (page: Page) => page.locator('.list-container h2').allTextContents()

test('friend requests can be sent, canceled and declined, and friends can be removed', async () => {
  const people = ['Ada', 'Ben', 'Cleo', 'Dora', 'Eva'].map(name => site.server.newPerson(name))
  const [ada, ben, cleo, dora] = (await Promise.all(people)) as [Person, Person, Person, Person]
  await ask(ben, ada)
  await ada.changeFriend(FriendId.AccountId(ben.accountId), FriendChange.Accepted(FriendAcceptance.Account()))
  await ask(ada, dora)
  const { page } = await site.openAs(ada, '/friends/request')

  // A request that arrives now removes its sender from this list: only Eva is left.
  const offered = page.locator('.entity-search-result')
  await offered.filter({ hasText: 'Cleo' }).waitFor()
  await ask(cleo, ada)
  await expect.poll(() => offered.allTextContents()).toEqual(['Eva'])
  const send = page.getByRole('button', { name: 'Send', exact: true })
  expect(await send.isDisabled()).toBe(true)

  await page.getByRole('button', { name: 'By Email' }).click()
  const address = page.getByPlaceholder("Enter your friend's email address...")
  for (const text of ['', 'Fay <fay@example.org>']) {
    await address.fill(text)
    expect(await send.isDisabled()).toBe(true)
  }
  await address.fill('eva@example.org')
  await send.click()
  await page.getByText('Someone with this address already has an account.').waitFor()
  expect([pathOf(page), await address.inputValue()]).toEqual(['/friends/request', 'eva@example.org'])
  page.consoleErrors.length = 0
  await address.fill(' fay@example.org ')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/friends/outbound')
  await row(page, 'Dora').waitFor()
  expect(await sections(page)).toEqual(['Email Invites', 'Profile Invites'])
  for (const name of ['fay@example.org', 'Dora']) await row(page, name).getByRole('button', { name: 'Cancel' }).click()
  await page.getByText("None of the friend requests you've sent are waiting on a response.").waitFor()

  await page.getByRole('link', { name: 'Invites Received' }).click()
  await row(page, 'Cleo').getByRole('button', { name: 'Decline' }).click()
  await page.getByText('No Requests').waitFor()
  await page.getByRole('navigation', { name: 'Tabs' }).getByRole('link', { name: 'Friends' }).click()
  await row(page, 'Ben').getByRole('button', { name: 'Unfriend' }).click()
  await page.getByText('No Friends Yet').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('choosing or removing a friend by keyboard keeps the focus on their entry', async () => {
  for (const name of ['Gina', 'Hugo', 'Ivo']) await site.server.newPerson(name)
  const { page } = await site.openAs('Jana', '/friends/request')
  const entry = (name: string) => page.getByRole('button', { name, exact: true })
  await entry('Hugo').press('Enter')
  const chosen = page.getByRole('button', { name: 'Hugo', pressed: true })
  await expect.poll(() => chosen.evaluate(el => el === document.activeElement)).toBe(true)
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Delete' }).press('Enter')
  await expect.poll(() => entry('Hugo').evaluate(el => el === document.activeElement)).toBe(true)
  expect(page.consoleErrors).toEqual([])
})
