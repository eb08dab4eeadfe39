import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { transferOf, useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()
const narrow = { viewport: { width: 390, height: 780 } }
const field = (page: Page) => page.getByRole('button', { name: 'Write something...' })
const composer = (page: Page) => page.locator('.mobile-message-field [contenteditable=true]')

test('in a narrow window one writes in a composer of its own, which keeps what is not sent', async () => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path, narrow)
  await field(page).click()
  await page.keyboard.type('Half a mess')
  await page.keyboard.press('Escape')
  await composer(page).waitFor({ state: 'hidden' })

  await field(page).click()
  await page.keyboard.type('age')
  await page.keyboard.press('Enter')
  await page.locator('.message').getByText('Half a message').waitFor()
  await field(page).click()
  expect(await composer(page).textContent()).toBe('')

  await page.getByRole('button', { name: 'Enable longform for this message' }).click()
  await page.keyboard.type('One')
  await page.keyboard.press('Enter')
  await page.keyboard.type('Two')
  await page.getByRole('button', { name: 'Send' }).click()
  await page.locator('.message', { hasText: 'OneTwo' }).waitFor()
  await field(page).click()
  await page.getByRole('button', { name: 'Enable longform for this message' }).waitFor()
  expect(page.problems).toEqual([])
})

test('on a phone, a long press edits a message, and the closed field opens the emojis', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Cleo', 'Dan'])
  await write(owner, 'Helo')
  const { page } = await site.openAs(owner, path, { ...narrow, hasTouch: true, isMobile: true, colorScheme: 'dark' })
  const message = page.locator('.message', { hasText: 'Helo' })
  await message.click({ button: 'right' })
  await page.getByRole('button', { name: 'Edit Message' }).click()
  await expect.poll(() => composer(page).textContent()).toBe('Helo')
  await page.keyboard.type(' there')
  await page.keyboard.press('Enter')
  await page.locator('.message').getByText('Helo there').waitFor()

  await page.getByRole('button', { name: 'Add Emoji' }).click()
  await page.getByRole('dialog', { name: 'Emojis' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.keyboard.type('Still here')
  expect(await composer(page).textContent()).toBe('Still here')
  expect(page.problems).toEqual([])
})

test('when the message that is being edited is deleted, its new text stands below the one begun before', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Gil', 'Hana'])
  await write(owner, 'Old news')
  const { page } = await site.openAs(owner, path, narrow)
  await field(page).click()
  await page.keyboard.type('Half a thought')
  await page.locator('.message', { hasText: 'Old news' }).click({ button: 'right' })
  await page.getByRole('button', { name: 'Edit Message' }).click()
  await expect.poll(() => composer(page).textContent()).toBe('Old news')
  await page.keyboard.type(' no more')

  const { page: elsewhere } = await site.openAs(owner, path)
  await elsewhere.locator('.message', { hasText: 'Old news' }).click({ button: 'right' })
  await elsewhere.getByRole('button', { name: 'Delete Message' }).click()
  await elsewhere.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await page.getByText('Message Deleted').waitFor()
  await composer(page).waitFor({ state: 'hidden' })
  await field(page).click()
  await expect.poll(() => composer(page).locator('p').allTextContents()).toEqual(['Half a thought', 'Old news no more'])
  expect(await page.locator('.message').count()).toBe(0)
  expect(page.problems).toEqual([])
})

test('pictures can be dropped on the closed field, and a text outlives a visit elsewhere', async () => {
  const { owner, path } = await openGroupChat(site, ['Eva', 'Finn'])
  const { page } = await site.openAs(owner, path, narrow)
  await field(page).dispatchEvent('dragover', { dataTransfer: await transferOf(page, 'image/png', 'text/plain') })
  await field(page).waitFor()
  const dataTransfer = await transferOf(page, 'image/png')
  await field(page).dispatchEvent('dragover', { dataTransfer })
  await page.getByRole('button', { name: 'Drop your images here.' }).dispatchEvent('drop', { dataTransfer })
  await composer(page).locator('.m-image-component').waitFor()

  await page.keyboard.type('For later')
  await page.getByRole('link', { name: 'Find' }).click()
  await page.waitForURL('**/find')
  await page.goBack()
  await field(page).click()
  await expect.poll(() => composer(page).textContent()).toContain('For later')
  expect(page.problems).toEqual([])
})
