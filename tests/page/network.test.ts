import type { Page } from 'playwright-core'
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
