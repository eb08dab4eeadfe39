import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { createDataTransfer, useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const NARROW = { viewport: { width: 390, height: 800 }, hasTouch: true, isMobile: true }

async function openCard(page: Page, name: string) {
  await page.locator('.messages-by-author').getByRole('button', { name }).first().click()
  const card = page.locator('.profile-page')
  await card.waitFor()
  return card
}

/** Drops a file on the header of the profile card. */
async function dropOnCover(page: Page, type: string) {
  const dataTransfer = await createDataTransfer(page, type)
  for (const step of ['dragenter', 'dragover', 'drop'])
    await page.locator('.profile-page-header').dispatchEvent(step, { dataTransfer })
}

test('changes of a profile card show for other users, and a refused change shows an alert above it', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Ada', 'Ben'])
  await write(owner, 'Hello')
  const { page: ada } = await site.openAs(owner, path)
  const { page: ben } = await site.openAs(member, path)
  const own = await openCard(ada, 'Ada')
  const seen = await openCard(ben, 'Ada')

  await own.getByLabel('Caption').fill('Counting')
  await own.getByLabel('Name', { exact: true }).fill('Ada L.')
  await own.getByLabel('Description').fill('Numbers, mostly')
  await ada.keyboard.press('Tab')
  for (const text of ['Counting', 'Ada L.', 'Numbers, mostly']) await seen.getByText(text, { exact: true }).waitFor()

  await dropOnCover(ada, 'text/plain')
  const unsupported = ada.locator('.alert-component', { hasText: 'unsupported file type' })
  await unsupported.getByRole('button', { name: 'Close' }).click()
  await unsupported.waitFor({ state: 'detached' })
  expect(await own.locator('.profile-cover__image').count()).toBe(0)
  await dropOnCover(ada, 'image/png')
  await seen.locator('.profile-cover__image').waitFor()

  expect([...ada.consoleErrors, ...ben.consoleErrors]).toEqual([])
  await own.getByLabel('Name', { exact: true }).fill('')
  await ada.keyboard.press('Enter')
  const alert = ada.locator('.alert-component')
  // Clicks as slowly as a user does, during which the alert must not move.
  await alert.getByRole('button', { name: 'Close' }).click({ delay: 60 })
  await alert.waitFor({ state: 'detached' })
  expect([await own.count(), await seen.getByRole('heading', { level: 1 }).textContent()]).toEqual([1, 'Ada L.'])
})

test('profile links can be edited on the card, and Escape in their form also closes the card', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Gil', 'Hal'])
  await write(owner, 'Hello')
  const { page: gil } = await site.openAs(owner, path)
  const { page: hal } = await site.openAs(member, path)
  const seen = await openCard(hal, 'Gil')
  const own = await openCard(gil, 'Gil')
  const edit = own.getByRole('button', { name: 'Edit Links' })
  await edit.click()
  await gil.getByPlaceholder('X username').fill('gil')
  await gil.getByRole('button', { name: 'Save' }).click()
  await seen.getByLabel('X', { exact: true }).waitFor()
  await gil.getByPlaceholder('X username').waitFor({ state: 'detached' })

  await edit.click()
  await gil.getByPlaceholder('X username').waitFor()
  await gil.keyboard.press('Escape')
  await own.waitFor({ state: 'detached' })
  expect([...gil.consoleErrors, ...hal.consoleErrors]).toEqual([])
})

test('the links form stays open when a narrower window turns the profile card into a drawer', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Ivy', 'Jim'])
  await write(owner, 'Hello')
  const { page } = await site.openAs(owner, path)
  const card = await openCard(page, 'Ivy')
  await card.getByRole('button', { name: 'Edit Links' }).click()
  await page.getByPlaceholder('X username').waitFor()
  await page.setViewportSize({ width: 960, height: 800 })
  await page.getByPlaceholder('X username').click()
  await page.keyboard.type('ivy')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.locator('.drawer__content').getByLabel('X', { exact: true }).waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('a profile card lists the shared chats, and closes when one is opened', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Cleo', 'Dan'])
  await write(owner, 'Hello')
  const { page: dan } = await site.openAs(member, path)
  const card = await openCard(dan, 'Cleo')
  await card.getByRole('button', { name: 'Message' }).click()
  const link = dan.getByRole('link', { name: 'Garden', exact: true })
  await link.waitFor()
  await dan.keyboard.press('Escape')
  await link.waitFor({ state: 'detached' })
  await card.getByRole('button', { name: 'Message' }).click()
  await link.click()
  await card.waitFor({ state: 'detached' })
  expect(dan.consoleErrors).toEqual([])
})

test('on a phone, the profile card is a drawer, and its dialogs open above it', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Eve', 'Fay'])
  await write(owner, 'Hello')
  const { page: fay } = await site.openAs(member, path, NARROW)
  const card = await openCard(fay, 'Eve')
  expect(await card.getByRole('button', { name: 'Close' }).count()).toBe(0)
  await card.getByRole('button', { name: 'Block' }).click()
  await fay.getByRole('button', { name: 'Cancel' }).click()
  await fay.getByText('Are you sure').waitFor({ state: 'detached' })
  await card.getByRole('button', { name: 'Report' }).waitFor()
  await fay.mouse.click(200, 20)
  await card.waitFor({ state: 'detached' })
  expect(fay.consoleErrors).toEqual([])
})
