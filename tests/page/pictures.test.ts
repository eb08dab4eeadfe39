import { expect, test } from 'vitest'
import { pastePicture, useSite } from './browser.ts'
import { focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()

test('a pasted image is uploaded and sent, and the other member can enlarge it', async () => {
  const { owner, member, path } = await openGroupChat(site)
  const { page: ada } = await site.openAs(owner, path)
  const { page: ben } = await site.openAs(member, path)
  await ada.locator('.message-composer [contenteditable=true]').click()
  await pastePicture(ada)
  await ada.locator('.message-composer .m-image-component').waitFor()
  await ada.locator('.message-composer .m-image-component--clickable').waitFor()
  await ada.keyboard.press('Enter')

  const picture = ben.locator('.m-image-component__image')
  await picture.waitFor()
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
  await picture.click()
  const enlarged = ben.locator('.light-box-image__image')
  await expect.poll(() => enlarged.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(300)
  await ben.keyboard.press('Escape')
  await enlarged.waitFor({ state: 'detached' })
  expect([...ada.consoleErrors, ...ben.consoleErrors]).toEqual([])
})

test('an image that failed to load during an outage loads after reconnecting', async () => {
  const { owner, member, path } = await openGroupChat(site, ['Ina', 'Jon'])
  const { page } = await site.openAs(owner, path)
  await focusComposer(page)
  await pastePicture(page)
  await page.locator('.message-composer .m-image-component--clickable').waitFor()
  await page.keyboard.press('Enter')
  await page.locator('.message .m-image-component__image').waitFor()

  const { page: other } = await site.openAs(member, 'about:blank')
  const stored = '**/assets/staging/**'
  await other.route(stored, route => route.abort())
  await other.goto(path)
  await other.getByText('This image was not able to be loaded.').waitFor()
  await other.unroute(stored)
  site.server.dropConnections()
  await other.locator('.message .m-image-component__image').waitFor()
})

test('images with blob URLs in pasted HTML are uploaded and reach the other member', async () => {
  const { owner, member, path } = await openGroupChat(site, ['Ida', 'Jan'])
  const { page: ida } = await site.openAs(owner, path)
  const { page: jan } = await site.openAs(member, path)
  await ida.locator('.message-composer [contenteditable=true]').click()
  await ida.evaluate(async () => {
    const pictures: string[] = []
    for (const width of [300, 200]) {
      const canvas = new OffscreenCanvas(width, 200)
      canvas.getContext('2d')!.fillRect(50, 50, 100, 100)
      pictures.push(`<img src="${URL.createObjectURL(await canvas.convertToBlob())}">`)
    }
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', `<p>one</p>${pictures.join('<p>two</p>')}`)
    document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  })
  await expect.poll(() => ida.locator('.message-composer .m-image-component--clickable').count()).toBe(2)
  await ida.keyboard.press('Enter')
  const widths = () =>
    jan
      .locator('.m-image-component__image')
      .evaluateAll(all => all.map(each => (each as HTMLImageElement).naturalWidth))
  await expect.poll(widths).toEqual([300, 200])
  expect([...ida.consoleErrors, ...jan.consoleErrors]).toEqual([])
})

test('adding an image or sending a message scrolls the composer into view', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Gus', 'Hana'])
  await write(owner, ...Array.from({ length: 30 }, (_, i) => `Message ${i}`))
  const { page } = await site.openAs(owner, path)
  await page.getByText('Message 29').hover()
  await page.mouse.wheel(0, -60)
  const composer = page.locator('.message-composer')
  const bottom = () => composer.evaluate(el => el.getBoundingClientRect().bottom)
  await expect.poll(bottom).toBeGreaterThan(800)

  await composer.locator('[contenteditable=true]').click()
  await pastePicture(page)
  const picture = composer.locator('.m-image-component--clickable')
  await picture.waitFor()
  await expect.poll(() => picture.evaluate(el => el.getBoundingClientRect().bottom)).toBeLessThan(800)
  await page.keyboard.press('Enter')
  await picture.waitFor({ state: 'detached' })
  await expect.poll(bottom).toBeLessThan(800)
})

test('dragging an image within the composer moves it', async () => {
  const { owner, path } = await openGroupChat(site, ['Eve', 'Fay'])
  const { page } = await site.openAs(owner, path)
  const text = page.locator('.message-composer [contenteditable=true]')
  await text.click()
  await pastePicture(page)
  await page.locator('.message-composer .m-image-component--clickable').waitFor()
  await page.keyboard.type('below')
  await page.locator('.message-composer .m-image-component__image').dragTo(text.locator('p'), {
    sourcePosition: { x: 50, y: 50 },
    targetPosition: { x: 60, y: 20 },
  })
  await expect.poll(() => text.locator('> *').first().textContent()).toBe('below')
  expect(await page.locator('.message-composer .m-image-component').count()).toBe(1)
})

test('a GIF can be searched for and sent, and reaches the other member', async () => {
  const { owner, member, path } = await openGroupChat(site, ['Cleo', 'Dan'])
  const { page: cleo } = await site.openAs(owner, path)
  const { page: dan } = await site.openAs(member, path)
  await cleo.getByRole('button', { name: 'Add Gif' }).click()
  await cleo.locator('.giphy-picker input').waitFor()
  await cleo.keyboard.type('cat')
  await cleo.getByRole('button', { name: 'Gif cat' }).click()
  await cleo.locator('.message-composer .m-image-component').waitFor()
  await cleo.keyboard.press('Enter')
  await dan.locator('.m-image-component__image[src$="/media/cat/200w.webp"]').waitFor()
  await dan.getByRole('article', { name: /^Cleo Image/ }).waitFor()
  expect([...cleo.consoleErrors, ...dan.consoleErrors]).toEqual([])
})
