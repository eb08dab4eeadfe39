import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import type { Person } from '#server/testing.ts'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const cards = (page: Page, state: 'read' | 'unread') => page.locator(`.notification-component--${state}`)
const badge = (page: Page) => page.getByRole('link', { name: 'Preferences' }).innerText()

const unreadMessages = ({ accountId: { value: account } }: Person) =>
  site.server.data.notifications
    .values({ start: [account, 0], end: [account, Infinity] })
    .filter(({ kind, read }) => kind!.value.change!.is === 'Chat' && !read)

async function askForFriendship(name: string, { accountId }: Person) {
  const sender = await site.server.newPerson(name)
  const request = P.Account.FriendChange.Invited(P.Account.InviteRole.Sender())
  await sender.changeFriend(P.Account.FriendId.AccountId(accountId), request)
}

test('notifications stay unread until marked as read, and open the page that they are about', async () => {
  const { page, person: nora } = await site.openAs('Nora', '/notifications')
  await page.getByText('You have no unread notifications at this time').waitFor()

  for (const name of ['Omar', 'Pia']) await askForFriendship(name, nora)
  await cards(page, 'unread').nth(1).waitFor()
  expect(await page.locator('.notification-component').allInnerTexts()).toEqual([
    expect.stringContaining('Pia invited you'),
    expect.stringContaining('Omar invited you'),
  ])
  await page.getByRole('button', { name: 'Mark as Read' }).click()
  await page.getByText('All Caught Up').waitFor()
  expect(await cards(page, 'read').count()).toBe(2)

  await page.reload()
  await page.getByText('All Caught Up').waitFor()
  await cards(page, 'read').first().click()
  await page.waitForURL('**/friends/inbound')
  expect(page.consoleErrors).toEqual([])
})

test('changed notification preferences are saved and counted in the badge', async () => {
  const { page } = await site.openAs('Rosa', '/notifications/preferences')
  const accepted = page.getByRole('group', { name: 'Friend Request Accepted' })
  // After the first click, the next kind is under the mouse. The second click must not change it.
  await accepted.getByText('None').dblclick()
  await expect.poll(() => badge(page)).toContain('1')
  await page.reload()
  await page.getByRole('group', { name: 'Group Removed' }).waitFor()
  expect(await accepted.count()).toBe(0)
  await page.getByRole('button', { name: 'View All' }).click()
  await accepted.getByText('In App').click()
  await expect.poll(() => badge(page)).toContain('2')

  await page.getByRole('button', { name: 'View Active' }).click()
  await accepted.getByText('None').press('Enter')
  const next = page.getByRole('group', { name: 'Group Removed' }).getByRole('button', { name: 'None' })
  await expect.poll(() => next.evaluate(button => button === document.activeElement)).toBe(true)
  expect(page.consoleErrors).toEqual([])
})

test('the event log announces new events without moving the visible ones', async () => {
  const { page, person } = await site.openAs('Sara', '/events')
  const log = page.locator('.event-information')
  await log.getByText('Baseline event received.').waitFor()
  await askForFriendship('Theo', person)
  const more = page.getByRole('button', { name: 'Show New Events' })
  await more.waitFor()
  expect(await log.count()).toBe(1)
  await more.click()
  // The event itself, and its notification.
  await expect.poll(() => log.filter({ hasText: 'Theo invited you to be their friend.' }).count()).toBe(2)
  expect(await log.filter({ hasText: 'Notification' }).count()).toBe(1)
  expect(await log.last().innerText()).toContain('Baseline')
  expect([await page.locator('a.event-information').count(), page.consoleErrors]).toEqual([0, []])
})

test('a message that was deleted before it was read leaves no unread notification', async () => {
  const { owner, member, groupId, path, write } = await openGroupChat(site)
  await write(member, 'Oops', 'Hello')
  await member.changeMessage(groupId, 0, P.Chat.MessageChange.State(P.Common.State.Inactive()))
  expect(unreadMessages(owner)).toHaveLength(2)
  await site.openAs(owner, path)
  await expect.poll(() => unreadMessages(owner)).toEqual([])
})

test('in a narrow window, a message that arrives behind the open drawer stays unread', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Kim', 'Lou'])
  const { page } = await site.openAs(owner, path, { viewport: { width: 390, height: 780 } })
  const home = page.locator('.main-navigation-item', { hasText: 'Home' })
  const drawer = page.getByRole('dialog', { name: 'Context Switcher' })
  await home.click()
  await write(member, 'The key is under the mat')
  await page.locator('.message', { hasText: 'The key' }).waitFor({ state: 'attached' })
  await page.waitForTimeout(500)
  await drawer.getByText('Members').click()
  await page.waitForURL('**/members')
  await page.waitForTimeout(500)
  expect(unreadMessages(owner)).toHaveLength(1)

  await home.click()
  await drawer.getByText('Chat').click()
  await expect.poll(() => unreadMessages(owner)).toEqual([])
})
