import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'
import { useRelay } from './relay.ts'

const site = useSite()
const relay = useRelay(site)

const WINDOWS = [
  ['wide', { width: 1400, height: 900 }],
  ['narrow', { width: 420, height: 900 }],
] as const

const composer = (page: Page) =>
  page.locator('.message-composer [contenteditable=true], .mobile-message-field [contenteditable=true]')
const message = (page: Page, text: string) => page.locator('.message', { hasText: text })

/** Two people in a group, one of them in a page behind the relay. */
async function openChat(viewport: { width: number; height: number }) {
  const chat = await openGroupChat(site)
  const { page } = await site.openAs(chat.owner, chat.path, { baseURL: relay.address, viewport })
  await composer(page).waitFor({ state: 'attached' })
  const write = async (text: string) => {
    const open = page.getByRole('button', { name: 'Write something...' })
    if (await open.isVisible()) await open.click()
    await composer(page).click()
    await page.keyboard.type(text)
  }
  return { ...chat, page, typeText: write }
}

test.each(WINDOWS)('in a %s window, a chat goes on after a cut in which an answer was lost', async (_, size) => {
  const { page, typeText, write, member } = await openChat(size)
  relay.faults.swallow.toPage = 2
  await typeText('Who waters today?')
  await page.keyboard.press('Enter')
  await expect.poll(() => relay.faults.swallow.toPage).toBe(0)
  relay.cut()
  await write(member, 'I do')
  await message(page, 'I do').waitFor()
  await page.locator('.message__failure').waitFor({ state: 'detached' })
  expect(await message(page, 'Who waters today?').count()).toBe(1)
})

test('a text whose save is cut off stays, says so, and is saved when its field is left again', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Ada', 'Ben'])
  await write(owner, 'Hello')
  const { page } = await site.openAs(owner, path, { baseURL: relay.address })
  const alert = page.getByText('not saved because the connection was lost')

  /** Writes while nothing reaches the server, and again when it is back. */
  async function saveTwice(field: Locator, text: string, retry: () => Promise<void>) {
    relay.faults.swallow.toServer = 1
    await field.fill(text)
    await field.press('Enter')
    await expect.poll(() => relay.faults.swallow.toServer).toBe(0)
    relay.cut()
    await alert.waitFor()
    await page.locator('.client-disconnection__interim').waitFor({ state: 'detached' })
    expect(await field.inputValue()).toBe(text)
    await retry()
    await page.locator('.alert-component__button').click()
  }
  const author = page.locator('.messages-by-author').getByRole('button', { name: 'Ada' }).first()
  await author.click()
  const caption = page.getByLabel('Caption')
  await saveTwice(caption, 'Watering', async () => {
    await caption.focus()
    await page.keyboard.press('Tab')
  })
  await page.reload()
  await author.click()
  await expect.poll(() => caption.inputValue()).toBe('Watering')

  await page.goto(`${path.replace('chat', 'members')}/roles/create`)
  const role = page.getByLabel('Name')
  await role.fill('Gardener')
  await role.press('Enter')
  await page.getByRole('button', { name: 'Edit' }).click()
  await saveTwice(role, 'Head gardener', () => role.press('Enter'))
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.locator('.tab-container').getByText('Head gardener', { exact: true }).first().waitFor()
})
