import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { refuse } from '#server/refusal.ts'
import { useSite } from './browser.ts'
import { composerOf, focusComposer, openGroupChat } from './groupChat.ts'

// The emojis come with the example accounts.
const site = useSite({ empty: false })

/** Creates a group with two members, and opens its chat for both. */
async function openBoth(...names: [string, string]) {
  const { owner, member, path } = await openGroupChat(site, names)
  const [{ page: olga }, { page: gero }] = await Promise.all([site.openAs(owner, path), site.openAs(member, path)])
  for (const page of [olga, gero]) await page.locator('.message-composer .ProseMirror').waitFor()
  return { olga, gero }
}
const message = (page: Page, text: string) => page.locator('.message', { hasText: text })
async function write(page: Page, text: string) {
  await page.locator('.message-composer .ProseMirror').click()
  await page.keyboard.type(text)
  await page.keyboard.press('Enter')
}
async function choose(page: Page, text: string, action: string) {
  await message(page, text).hover()
  await message(page, text).getByRole('button', { name: action }).click()
}
const actionsOf = (page: Page, text: string) =>
  message(page, text)
    .locator('.message-timestamp__actions button')
    .evaluateAll(buttons => buttons.map(button => button.getAttribute('aria-label')))
async function edit(page: Page, text: string, more: string) {
  await choose(page, text, 'Edit Message')
  await page.locator('.message--editing .ProseMirror-focused').waitFor()
  await page.keyboard.type(more)
}
const composed = async (page: Page) => (await page.locator('.message-composer .ProseMirror').innerText()).trim()

test('edits, reactions and deletions of messages reach the other member', async () => {
  const { olga, gero } = await openBoth('Olga', 'Gero')
  await write(olga, 'The ribbon is red')
  await message(gero, 'The ribbon is red').waitFor()
  await expect
    .poll(() => actionsOf(olga, 'The ribbon is red'))
    .toEqual(['React to Message', 'Edit Message', 'Delete Message'])
  await expect.poll(() => actionsOf(gero, 'The ribbon is red')).toEqual(['React to Message', 'Report Message'])

  await edit(olga, 'The ribbon is red', ' and long')
  await olga.keyboard.press('Escape')
  await olga.locator('.message--editing').waitFor({ state: 'detached' })
  await edit(olga, 'The ribbon is red', 'dish')
  // The editor stays open when new messages arrive.
  await write(gero, 'Which red?')
  await message(olga, 'Which red?').waitFor()
  await expect
    .poll(() => actionsOf(olga, 'Which red?'))
    .toEqual(['React to Message', 'Report Message', 'Edit Message', 'Delete Message'])
  await olga.locator('.message--editing .ProseMirror-focused').waitFor()
  await olga.keyboard.press('Enter')
  await message(gero, 'The ribbon is reddish').waitFor()
  await gero.reload()
  await gero.locator('.message:has-text("reddish") + .reactions-bar .edit-bar').waitFor()

  await choose(gero, 'reddish', 'React to Message')
  await gero.locator('.emoji-button').first().click()
  await olga.locator('.message:has-text("reddish") + .reactions-bar .emoji-reaction').waitFor()

  // Deleting a message also closes the emoji picker that was opened for it.
  await choose(gero, 'reddish', 'React to Message')
  await gero.locator('.emoji-button').first().waitFor()
  await choose(olga, 'reddish', 'Delete Message')
  await olga.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  for (const gone of [message(gero, 'reddish'), gero.getByRole('dialog')]) await gone.waitFor({ state: 'detached' })
  expect(await message(olga, 'reddish').count()).toBe(0)
  expect([...olga.consoleErrors, ...gero.consoleErrors]).toEqual([])
})

test('a refused message shows the error, and can be sent again or removed', async () => {
  const { olga, gero } = await openBoth('Ona', 'Gil')
  site.server.faults.response = call => (call === 'GroupChangeMessage' ? { refuse: refuse.notFound('') } : undefined)
  for (const text of ['One', 'Two', '**Bold**']) await write(olga, text)
  const failures = olga.locator('.message__failure', { hasText: 'Not Found' })
  await expect.poll(() => failures.count()).toBe(3)
  // After the first click, the previous message is under the mouse. The second click must not remove it.
  await failures.nth(1).getByText('Remove').dblclick()
  site.resetFaults()
  // Sending another formatted message must not remove the refused one.
  await write(olga, '_Slanted_')
  await message(gero, 'Slanted').waitFor()
  expect(await failures.count()).toBe(2)
  for (const text of ['One', 'Bold']) {
    await failures.first().getByText('Try Again').click()
    await message(olga, text).locator('time').waitFor()
  }
  expect([await failures.count(), await message(olga, 'Two').count()]).toEqual([0, 0])
})

test.each([1280, 420])('in a window of %i pixels, a message refused as too long can be shortened', async width => {
  const { owner, path } = await openGroupChat(site, ['Onno', 'Gila'])
  const { page } = await site.openAs(owner, path, { viewport: { width, height: 800 } })
  await focusComposer(page)
  await page.keyboard.insertText('long '.repeat(20_001))
  await page.keyboard.press('Enter')
  await page.getByText('This text is too long').waitFor()
  await focusComposer(page)
  await page.keyboard.type('First')
  await page.locator('.message__failure').getByRole('button', { name: 'Edit' }).click()
  await page.locator('.message__failure').waitFor({ state: 'detached' })
  const lines = composerOf(page).locator('p')
  await expect
    .poll(async () => (await lines.allInnerTexts()).map(text => text.slice(0, 9)))
    .toEqual(['First', 'long long'])
  for (let word = 0; word < 4; word++) await page.keyboard.press('Control+Shift+ArrowLeft')
  await page.keyboard.type('short')
  await page.keyboard.press('Enter')
  await message(page, 'short').locator('time').waitFor()
  expect(await message(page, 'First').innerText()).toContain('short')
})

test('a refused edit shows an alert, and the next edit continues with its text', async () => {
  const { olga } = await openBoth('Orla', 'Gabe')
  await write(olga, 'The gate')
  await message(olga, 'The gate').locator('time').waitFor()
  site.refuse('GroupChangeMessage', 'Not now')
  await edit(olga, 'The gate', ' is open')
  await olga.keyboard.press('Enter')
  await olga.getByText('Your change was not saved').waitFor()
  // The alert doesn't cover the composer.
  await olga.getByRole('button', { name: 'Add Gif' }).click({ trial: true, timeout: 2000 })
  expect(await message(olga, 'The gate is open').count()).toBe(0)
  site.resetFaults()
  await edit(olga, 'The gate', ' again')
  await olga.keyboard.press('Enter')
  await message(olga, 'The gate is open again').locator('time').waitFor()
  // A canceled edit isn't kept.
  await edit(olga, 'The gate is open again', ' and')
  await olga.keyboard.press('Escape')
  await choose(olga, 'The gate is open again', 'Edit Message')
  await expect.poll(() => olga.locator('.message--editing .ProseMirror').innerText()).toBe('The gate is open again')
})

test('an unfinished edit is kept for the next time, and when the window width changes', async () => {
  const { olga } = await openBoth('Opal', 'Gil')
  for (const text of ['The ship', 'The crew']) {
    await write(olga, text)
    await message(olga, text).locator('time').waitFor()
  }
  const editor = olga.locator('.message--editing .ProseMirror, .mobile-message-field .ProseMirror')
  const expectText = (text: string) => expect.poll(async () => (await editor.innerText()).trim()).toBe(text)
  await edit(olga, 'The ship', ' sails')
  await olga.locator('.messages-by-date__date').click()
  await editor.waitFor({ state: 'detached' })
  // Clicking the next button closes the first editor above it, which moves the button up.
  await edit(olga, 'The ship', '')
  await edit(olga, 'The crew', '')
  await expectText('The crew')
  await olga.keyboard.press('Escape')
  await edit(olga, 'The ship', ' at')
  await expectText('The ship sails at')
  await olga.setViewportSize({ width: 420, height: 800 })
  await expectText('The ship sails at')
  await olga.locator('.mobile-message-field .ProseMirror-focused').waitFor()
  await olga.keyboard.type(' noon')
  await olga.setViewportSize({ width: 1280, height: 800 })
  await expectText('The ship sails at noon')
  expect(olga.consoleErrors).toEqual([])
})

test('tapping the time of a message shows its buttons without pressing one', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Ole', 'Gesa'])
  await write(owner, 'The ribbon is red')
  const { page } = await site.openAs(owner, path)
  await page.locator('.message-composer .ProseMirror-focused').waitFor()
  const edit = message(page, 'The ribbon is red').getByRole('button', { name: 'Edit Message' })
  await edit.waitFor()
  const time = (await message(page, 'The ribbon is red').locator('time').boundingBox())!
  const touchPoints = [{ x: time.x + time.width - 36, y: time.y + time.height / 2 }]
  const finger = await page.context().newCDPSession(page)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await edit.click({ trial: true })
  expect(await page.locator('.message--editing, [role=dialog]').count()).toBe(0)
})

test('a message button that is focused by keyboard shows its tooltip above it', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Ove', 'Gila'])
  await write(owner, 'The ribbon is red')
  const { page } = await site.openAs(owner, path)
  await page.locator('.message-composer .ProseMirror-focused').waitFor()
  await page.keyboard.press('Shift+Tab')
  const button = page.getByRole('button', { name: 'Delete Message' })
  await button.click({ trial: true })
  const { x, width } = (await page.getByRole('tooltip').boundingBox())!
  expect(x + width).toBeGreaterThan((await button.boundingBox())!.x)
})

test('selected text in a message stays selected when its author sends another one', async () => {
  const { olga, gero } = await openBoth('Oona', 'Gino')
  await write(olga, 'First')
  await message(gero, 'First').getByText('First').selectText()
  await write(olga, 'Second')
  await message(gero, 'Second').locator('time').waitFor()
  expect(await gero.evaluate(() => getSelection()!.toString())).toBe('First')
})

test('a message appears once when the connection is lost while it is being sent', async () => {
  const { olga, gero } = await openBoth('Oda', 'Gus')
  site.server.faults.response = call => (call === 'GroupChangeMessage' ? { close: true } : undefined)
  await write(olga, 'Stored, but not answered')
  await message(gero, 'Stored, but not answered').waitFor()
  site.resetFaults()
  await message(olga, 'Stored, but not answered').locator('time').waitFor()
  await olga.locator('.message__failure').waitFor({ state: 'detached' })

  for (const page of [olga, gero]) expect(await message(page, 'Stored, but not answered').count()).toBe(1)
})

test('a draft stays with its group when switching between groups and pages', async () => {
  const { owner, member, path } = await openGroupChat(site, ['Ola', 'Gai'])
  const other = await openGroupChat(site, [owner, member])
  const { page: olga } = await site.openAs(owner, other.path)
  const group = (at: string) => olga.locator('.docked-item').nth(at === path ? 2 : 1)
  await group(other.path).waitFor()
  await olga.goto(path)
  await olga.locator('.message-composer .ProseMirror').waitFor()
  await olga.evaluate(() => (document.activeElement as HTMLElement).blur())
  await olga.keyboard.type('half a th')
  await expect.poll(() => composed(olga)).toBe('half a th')

  await group(other.path).click()
  await expect.poll(() => composed(olga)).toBe('')
  await group(path).click()
  await expect.poll(() => composed(olga)).toBe('half a th')
  await olga.click('.section-nav a[href$=members]')
  await olga.locator('.message-composer').waitFor({ state: 'detached' })
  await olga.click('.section-nav a[href$=chat]')
  await olga.locator('.message-composer .ProseMirror-focused').waitFor()
  await olga.keyboard.type('ought')
  await olga.keyboard.press('Enter')
  await message(olga, 'half a thought').locator('time').waitFor()
  expect(await composed(olga)).toBe('')
  expect(olga.consoleErrors).toEqual([])
})

test('leaving an edit with the back button opens no editor in the next chat', async () => {
  const { owner, member, write } = await openGroupChat(site, ['Ole', 'Gitta'])
  const other = await openGroupChat(site, [owner, member])
  for (const chat of [write, other.write]) await chat(owner, 'First of all')
  const { page } = await site.openAs(owner, '/friends')
  await page.locator('.docked-item').nth(1).click()
  await edit(page, 'First of all', ' here')
  await page.goBack()
  await page.locator('.message').waitFor({ state: 'detached' })
  await page.locator('.docked-item').nth(2).click()
  await page.locator('.message-composer .ProseMirror-focused').waitFor()
  expect(await page.locator('.message').innerText()).toMatch(/First of all$/)
  expect(page.consoleErrors).toEqual([])
})
