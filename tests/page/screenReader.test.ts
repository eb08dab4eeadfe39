import type { Page } from 'playwright-core'
import { expect, test, vi } from 'vitest'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()

/** Records the announcements of the page's live regions. */
const listen = (page: Page) =>
  page.evaluate(() => {
    const said: string[] = []
    const isHeard = (node: Node) => {
      const element = node instanceof Element ? node : node.parentElement
      const region = element?.closest('[aria-live], [role=log], [role=status], [role=alert]')
      return region && region.getAttribute('aria-live') !== 'off'
    }
    new MutationObserver(changes => {
      for (const { addedNodes, target, type } of changes)
        for (const node of type === 'characterData' ? [target] : addedNodes) {
          const text = (node as HTMLElement).dataset?.text ?? node.textContent
          if (isHeard(node) && text) said.push(text)
        }
    }).observe(document, { characterData: true, childList: true, subtree: true })
    Object.assign(globalThis, { said })
  })
const heard = (page: Page) => page.evaluate(() => (globalThis as unknown as { said: string[] }).said.splice(0))

test('a chat announces new messages once to screen readers, and nothing else', async () => {
  const { owner, member, path, write } = await openGroupChat(site)
  await write(member, ...Array.from({ length: 80 }, (_, at) => `Number ${at}`))
  const { page } = await site.openAs(owner, 'about:blank')
  await page.clock.install()
  await page.goto(path)
  await page.getByText('Number 79').waitFor()
  await listen(page)

  await page.clock.fastForward(61_000)
  await page.getByText('1 minute ago').first().waitFor()
  await page.getByRole('region', { name: 'Messages' }).press('Home')
  await page.getByText('Number 20', { exact: true }).waitFor()
  expect(await heard(page)).toEqual([])

  await write(member, 'Hello')
  await page.getByText('Hello', { exact: true }).waitFor()
  expect(await heard(page)).toEqual(['Ben: Hello'])
  await page.getByRole('textbox', { name: 'New Message' }).fill('Hello, Ben')
  await page.keyboard.press('Enter')
  await page.locator('[data-message-id="81"]').waitFor()
  expect(await heard(page)).toEqual(['Ada: Hello, Ben'])
})

test.each([1280, 800])(
  'after an edit by keyboard, the focus returns to the message, in a window of %i pixels',
  async width => {
    const { owner, path, write } = await openGroupChat(site, ['Cleo', 'Dan'])
    await write(owner, 'A first draft')
    const { page } = await site.openAs(owner, path, { viewport: { width, height: 800 } })
    const message = page.getByRole('article', { name: /^Cleo A first draft/ })
    await message.getByRole('button', { name: 'Edit Message' }).press('Enter')
    await page.getByRole('textbox', { name: 'Edit Message' }).press('End')
    await page.keyboard.type(' and more')
    await page.keyboard.press('Enter')
    const edited = page.getByRole('article', { name: /^Cleo A first draft and more/ })
    await expect.poll(() => edited.evaluate(el => el === document.activeElement)).toBe(true)
    await page.keyboard.type('next')
    await expect.poll(() => page.getByRole('textbox', { name: 'New Message' }).textContent()).toBe('next')
    await page.keyboard.press('Enter')
    await page.getByRole('article', { name: /^Cleo next/ }).waitFor()
    expect(await page.evaluate(() => document.activeElement!.localName)).not.toBe('body')
  },
)

test('Tab leaves the chat after the composer, and Shift+Tab moves back through its messages', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Gil', 'Hana'])
  const today = Date.now()
  for (const [text, days] of Object.entries({ First: 2, Second: 1, Third: 0 })) {
    vi.setSystemTime(today - days * 86_400_000)
    await write(owner, text)
  }
  vi.useRealTimers()
  const { page } = await site.openAs(owner, path)
  /** Returns the IDs of the messages that get the focus until it leaves the chat. */
  const passed = async (key: string) => {
    const ids = new Set<string>()
    await page.getByRole('textbox', { name: 'New Message' }).focus()
    for (let presses = 0; presses < 60; presses++) {
      await page.keyboard.press(key)
      const id = await page.evaluate(() => {
        const { activeElement } = document
        const message = activeElement!.closest<HTMLElement>('.message')
        return message ? message.dataset.messageId! : activeElement!.closest('[aria-label=Messages] *') ? '' : null
      })
      if (id === null) break
      if (id) ids.add(id)
    }
    return [...ids]
  }
  await page.getByText('Third', { exact: true }).waitFor()
  expect(await passed('Tab')).toEqual([])
  expect(await passed('Shift+Tab')).toEqual(['2', '1', '0'])
})

test('opening a spoiler by keyboard moves the focus to its text', async () => {
  const { owner, path } = await openGroupChat(site, ['Olga', 'Pia'])
  const { page } = await site.openAs(owner, path)
  await page.getByRole('textbox', { name: 'New Message' }).fill('The butler')
  await page.keyboard.press('Control+A')
  await page.getByRole('toolbar', { name: 'Formatting' }).getByRole('button', { name: 'Spoiler' }).click()
  await page.getByRole('button', { name: 'Send' }).click()
  await page.getByRole('button', { name: 'Show Spoiler' }).press('Enter')
  await page.getByRole('article', { name: /^Olga The butler/ }).waitFor()
  expect(await page.evaluate(() => document.activeElement!.textContent)).toBe('The butler')
})

test('opening a page announces its title to screen readers', async () => {
  const { owner, path } = await openGroupChat(site, ['Kay', 'Lea'])
  const { page } = await site.openAs(owner, '/friends/request')
  await listen(page)
  await page.getByRole('button', { name: 'By Email' }).click()
  await page.getByPlaceholder("Enter your friend's email address...").fill('max@example.org')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Cancel' }).waitFor()
  expect(await heard(page)).toEqual(['Invites Sent'])
  await page.getByRole('button', { name: /^Garden/ }).click()
  await page.waitForURL(`**${path}`)
  await expect.poll(() => heard(page)).toEqual(['Chat, Garden'])
  await page.getByRole('button', { name: 'More' }).click()
  await page.getByText('Sign Out').click()
  await page.waitForURL('**/signIn')
  await expect.poll(() => heard(page)).toContain('Sign In')
})

test('a search announces the number of its results to screen readers', async () => {
  await site.server.newPerson('Sigrid')
  const { page } = await site.openAs('Rosa')
  for (const path of ['/find', '/friends/request']) {
    await page.goto(path)
    await listen(page)
    await page.getByPlaceholder('Search').fill('sigri')
    await expect.poll(() => heard(page)).toEqual(['1 Result'])
  }
})

test('a saved profile picture is announced to screen readers', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Mona', 'Ned'])
  await write(owner, 'Hello')
  const { page } = await site.openAs(owner, path)
  await page.locator('.messages-by-author').getByRole('button', { name: 'Mona' }).first().click()
  await listen(page)
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Upload Profile Picture' }).click()
  const buffer = await page.screenshot()
  await (await chooser).setFiles({ name: 'mona.png', mimeType: 'image/png', buffer })
  await expect.poll(() => heard(page)).toEqual(['Profile Picture Saved'])
})

test('a chat behind a dialog is hidden from screen readers', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Ina', 'Jim'])
  await write(owner, 'To be deleted')
  const { page } = await site.openAs(owner, path)
  const message = page.getByRole('article', { name: /To be deleted/ })
  await message.getByRole('button', { name: 'Delete' }).press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).waitFor()
  expect(await message.count()).toBe(0)
  await page.keyboard.press('Escape')
  await message.waitFor()
})

test('buttons and links with a notification dot also mention the notifications in their names', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Eva', 'Finn'])
  const { page } = await site.openAs(owner, '/find')
  const control = (role: 'button' | 'link', name: string) => page.getByRole(role, { name, exact: true }).waitFor()
  await write(member, 'Hello')
  await control('button', 'Garden, New Notifications')
  await control('link', 'Garden, New Notifications')
  await page.goto(path.replace('chat', 'members'))
  await control('link', 'Chat, New Notifications')
  await page.setViewportSize({ width: 400, height: 800 })
  await page.getByRole('button', { name: 'Go to Home, New Notifications' }).click()
  await control('link', 'Chat New Notifications')
})
