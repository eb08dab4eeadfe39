import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { refuse } from '#server/refusal.ts'
import { countRecords, useSite } from './browser.ts'
import { useFaultyProxy } from './faultyProxy.ts'
import { focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()
const proxy = useFaultyProxy(site)
const message = (page: Page, text: string) => page.locator('.message', { hasText: text })
const failure = (page: Page) => page.locator('.message__failure')

async function send(page: Page, text: string) {
  await focusComposer(page)
  await page.keyboard.type(text)
  await page.keyboard.press('Enter')
}

test.each([
  ['wide', 1400],
  ['narrow', 420],
])('in a %s window, messages left unsent by a closed window are restored, and sent only once', async (_, width) => {
  const { owner, member, groupId, path, write } = await openGroupChat(site)
  const viewport = { width, height: 900 }
  const { page } = await site.openAs(owner, path, { baseURL: proxy.address, viewport })
  const reopen = async (old: Page) => {
    const next = await old.context().newPage()
    await old.close()
    await next.goto(path)
    await focusComposer(next)
    return next
  }
  site.server.faults.response = call => (call === 'GroupChangeMessage' ? { refuse: refuse.notFound('') } : undefined)
  await send(page, '**Refused**')
  await failure(page).waitFor()
  site.resetFaults()
  proxy.stopDelivery(['toPage'])
  await send(page, 'Stored')
  const stored = () => site.server.data.messages.values({ start: [groupId.value], end: [groupId.value + 1] })
  await expect.poll(() => stored().length).toBe(1)
  proxy.stopDelivery()
  await send(page, 'On its way')
  await write(member, 'Hello?')

  const next = await reopen(page)
  await message(next, 'Hello?').waitFor()
  await failure(next).getByText('This message was not sent because its window was closed.').waitFor()
  await failure(next).getByText('Not Found').waitFor()
  expect([await failure(next).count(), await message(next, 'Stored').count()]).toEqual([2, 1])
  for (const text of ['Refused', 'On its way']) {
    await failure(next).first().getByText('Try Again').click()
    await message(next, text).locator('time').waitFor()
  }
  const last = await reopen(next)
  await message(last, 'On its way').waitFor()
  await last.waitForTimeout(500)
  expect(await last.locator('.message').count()).toBe(4)
  expect(await failure(last).count()).toBe(0)
})

test('an unsent message moves to another window when its own closes, and signing out deletes it', async () => {
  const { owner, path } = await openGroupChat(site, ['Eva', 'Fee'])
  const { page } = await site.openAs(owner, path)
  site.refuse('GroupChangeMessage', 'Too long')
  await send(page, 'Wordy')
  await failure(page).waitFor()
  const other = await page.context().newPage()
  await other.goto(path)
  await focusComposer(other)
  expect(await failure(other).count()).toBe(0)
  await page.close()
  await other.evaluate(() => dispatchEvent(new Event('focus')))
  await failure(other).waitFor()

  await other.locator('.main-navigation-item', { hasText: 'More' }).click()
  await other.getByText('Sign Out').click()
  await other.waitForURL('**/signIn')
  await expect.poll(() => countRecords(other, 'mirevo-unsent', 'messages')).toBe(0)
})
