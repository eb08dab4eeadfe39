import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { messageContent } from '../client/messages.ts'
import { useSite } from './browser.ts'
import { useFaultyProxy } from './faultyProxy.ts'
import { composerOf, focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()
const proxy = useFaultyProxy(site)
const WIDTHS = [
  ['wide', { width: 1280, height: 800 }],
  ['narrow', { width: 420, height: 800 }],
] as const

const message = (page: Page, text: string) => page.locator('.message', { hasText: text })
const editor = (page: Page) => page.locator('.message--editing .ProseMirror, .mobile-message-field .ProseMirror')
const expectText = (page: Page, text: string) =>
  expect.poll(async () => (await editor(page).innerText()).trim()).toBe(text)
async function edit(page: Page, text: string, more: string) {
  await message(page, text).hover()
  await message(page, text).getByRole('button', { name: 'Edit Message' }).click()
  await editor(page).and(page.locator('.ProseMirror-focused')).waitFor()
  await page.keyboard.type(more)
}
const alert = (page: Page, title: string) => page.locator('.alert-component', { hasText: title })

/** Creates a chat in which the owner can change the messages of a member. `open` opens the member's page. */
async function createModeratedChat(viewport: { width: number; height: number }) {
  const chat = await openGroupChat(site, ['Owen', 'Cora'])
  return {
    ...chat,
    async open() {
      const { page } = await site.openAs(chat.member, chat.path, { baseURL: proxy.address, viewport })
      return page
    },
    change: (id: number, change: P.Chat.MessageChange) => chat.owner.changeMessage(chat.groupId, id, change),
  }
}
const { Element, State } = P.Chat.MessageChange
const DELETED = State(P.Common.State.Inactive())

test.each(WIDTHS)('in a %s window, an edit continues when other messages are deleted', async (_, viewport) => {
  const { owner, member, write, open, change } = await createModeratedChat(viewport)
  await write(member, 'The ship')
  await write(owner, 'Which?')
  await write(member, 'The crew')
  const page = await open()
  await edit(page, 'The crew', ' sleeps')
  await page.keyboard.press('ArrowLeft')
  await change(1, DELETED)
  await message(page, 'Which?').waitFor({ state: 'detached' })
  await page.keyboard.type('!')
  await expectText(page, 'The crew sleep!s')
  expect(page.consoleErrors).toEqual([])
})

test.each(WIDTHS)('in a %s window, an edit of a deleted message becomes a draft', async (_, viewport) => {
  const { member, write, open, change } = await createModeratedChat(viewport)
  await write(member, 'The ship')
  const page = await open()
  await edit(page, 'The ship', ' sails')
  proxy.faults.delay.toPage = 1000
  await change(0, DELETED)
  await page.keyboard.press('Enter')
  await alert(page, 'Message Deleted').waitFor()
  await focusComposer(page)
  await page.keyboard.type(' on')
  await expect.poll(async () => (await composerOf(page).innerText()).trim()).toBe('The ship sails on')
  expect(await page.locator('.alert-component').count()).toBe(1)
  expect(page.consoleErrors).toEqual([])
})

test.each(WIDTHS)('in a %s window, an edit overwrites another change only after a warning', async (_, viewport) => {
  const { owner, member, write, open, change } = await createModeratedChat(viewport)
  await write(member, 'The ship')
  const page = await open()
  await edit(page, 'The ship', ' sails')
  await change(0, Element(messageContent('A boat')))
  // When this message arrives, the change before it has arrived, too.
  await write(owner, 'Which?')
  await message(page, 'Which?').waitFor()
  await page.keyboard.press('Enter')
  await alert(page, 'Message Changed').waitFor()
  await page.keyboard.type(' on')
  await expectText(page, 'The ship sails on')
  await page.keyboard.press('Enter')
  await message(page, 'The ship sails on').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test.each(WIDTHS)('in a %s window, a refused edit keeps the text typed since', async (_, viewport) => {
  const { member, write, open } = await createModeratedChat(viewport)
  await write(member, 'The ship')
  const page = await open()
  await edit(page, 'The ship', ' sails')
  proxy.faults.delay.toPage = 500
  site.refuse('GroupChangeMessage', 'Not now')
  await page.keyboard.press('Enter')
  await edit(page, 'The ship sails', ' on')
  await alert(page, 'Your change was not saved').waitFor()
  site.resetFaults()
  await page.keyboard.type(' today')
  await page.keyboard.press('Enter')
  await message(page, 'The ship sails on today').locator('time').waitFor()
  await editor(page).waitFor({ state: 'hidden' })
  expect(await alert(page, 'Message Changed').count()).toBe(0)
})
