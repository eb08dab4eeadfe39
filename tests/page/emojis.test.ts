import { expect, test } from 'vitest'
import { useSite } from './browser.ts'
import { composerOf, focusComposer, openGroupChat } from './groupChat.ts'

/** The built-in emojis are part of the example data. */
const site = useSite({ empty: false })

test('a message with a mention and an emoji arrives complete, and opens unchanged for editing', async () => {
  const { owner, member, path } = await openGroupChat(site)
  const { page: ada } = await site.openAs(owner, path)
  const { page: ben } = await site.openAs(member, path)
  const field = ada.locator('.message-composer [contenteditable=true]')
  await field.click()
  await ada.keyboard.type('Hi @be')
  await ada.locator('.mention-list__option', { hasText: 'Ben' }).waitFor()
  await ada.keyboard.press('Enter')
  await ada.keyboard.type(' /emoji')
  await ada.locator('.command-list-option', { hasText: 'Emoji' }).waitFor()
  await ada.keyboard.press('Enter')
  await ada.getByRole('textbox', { name: 'Search...' }).fill('winking')
  await ada.getByRole('button', { name: 'winking face', exact: true }).click()
  await field.locator('.custom-emoji').waitFor()
  await ada.keyboard.type('!')
  await ada.keyboard.press('Enter')

  const arrived = ben.locator('.message').last()
  await arrived.getByText('😉').waitFor()
  expect(await arrived.locator('.mention-component--me').textContent()).toBe(' @Ben')
  await arrived.locator('p').click({ clickCount: 3, position: { x: 5, y: 10 } })
  expect(await ben.evaluate(() => String(getSelection()).trim())).toBe('Hi @Ben 😉!')
  await arrived.locator('.mention-component--me').click()
  await ben.getByRole('dialog').waitFor()

  await ada.locator('.message').last().hover()
  await ada.getByRole('button', { name: 'Edit Message' }).last().click()
  const edited = ada.locator('.message [contenteditable=true]')
  await edited.getByText('😉').waitFor()
  expect(await edited.locator('.mention-component').textContent()).toBe(' @Ben')
  expect([ada.consoleErrors, ben.consoleErrors]).toEqual([[], []])
})

test('typing after opening the emoji picker from the block menu searches it and leaves the text alone', async () => {
  const { owner, path } = await openGroupChat(site, ['Cem', 'Dora'])
  const { page } = await site.openAs(owner, path)
  await focusComposer(page)
  await page.keyboard.type('Well')
  const search = page.getByRole('textbox', { name: 'Search...' })
  // The first time, the picker appears only after the editor has got the focus back.
  for (const word of ['winking', 'grinning']) {
    await page.locator('.message-composer p').first().hover()
    await page.getByRole('button', { name: 'Add Block' }).click()
    await page.locator('.command-list-option', { hasText: 'Emoji' }).click()
    await search.waitFor()
    await page.keyboard.type(word, { delay: 30 })
    expect(await search.inputValue()).toBe(word)
    await page.keyboard.press('Escape')
    await search.waitFor({ state: 'detached' })
  }
})

test('typing continues after an emoji that is inserted while editing a message', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Elif', 'Finn'])
  await write(owner, 'you')
  const { page } = await site.openAs(owner, path)
  await page.locator('.message').hover()
  await page.getByRole('button', { name: 'Edit Message' }).click()
  const text = page.locator('.message [contenteditable=true]')
  await text.and(page.locator(':focus')).waitFor()
  await page.keyboard.type(' there', { delay: 20 })
  for (const _ of 'there') await page.keyboard.press('ArrowLeft', { delay: 20 })
  await page.keyboard.type('/emoji')
  await page.locator('.command-list-option', { hasText: 'Emoji' }).waitFor()
  await page.keyboard.press('Enter')
  await page.getByRole('textbox', { name: 'Search...' }).fill('winking')
  await page.getByRole('button', { name: 'winking face', exact: true }).click()
  await text.getByText('😉').waitFor()
  await page.keyboard.type(' over ', { delay: 20 })
  expect(await text.textContent()).toBe('you 😉 over there')
})

test('clicking a picker button again closes the picker and returns the focus to the composer', async () => {
  const { owner, path } = await openGroupChat(site, ['Gil', 'Hana'])
  const { page } = await site.openAs(owner, path)
  await focusComposer(page)
  const search = page.getByRole('textbox', { name: 'Search...' })
  for (const name of ['Add Emoji', 'Add Gif']) {
    await page.getByRole('button', { name }).click()
    await search.and(page.locator(':focus')).waitFor()
    // Without this delay, the two clicks would count as a double click.
    await page.waitForTimeout(300)
    await page.getByRole('button', { name }).click({ delay: 50 })
    await search.waitFor({ state: 'detached' })
    await page.keyboard.type('Hi ')
  }
  expect(await composerOf(page).textContent()).toBe('Hi Hi ')
})

test('a message can be reacted to while many new ones arrive, and the chat stays at its end', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Ines', 'Jon'])
  await write(member, 'Dinner at eight?')
  const { page } = await site.openAs(owner, path)
  await page.locator('.message').hover()
  await page.getByRole('button', { name: 'React to Message' }).click()
  const search = page.getByRole('textbox', { name: 'Search...' })
  await search.and(page.locator(':focus')).waitFor()
  for (let at = 1; at <= 60; at++) await write(member, `Number ${at}`)
  await page.getByText('Number 60').waitFor()
  await page.keyboard.type('winking')
  await page.getByRole('button', { name: 'winking face', exact: true }).click()
  await search.waitFor({ state: 'detached' })
  await page.locator('.emoji-reaction').waitFor({ state: 'attached' })
  expect(await page.getByRole('region', { name: 'Messages' }).evaluate(el => el.scrollTop)).toBe(0)
})
