import type { Page } from 'playwright-core'
import { expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { useSite } from './browser.ts'
import { composerOf, openGroupChat } from './groupChat.ts'

const site = useSite()
const count = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => `Number ${from + at}`)

/** Returns the texts of all messages in the page, oldest first. */
const shown = (page: Page) =>
  page
    .locator('.messages-by-date')
    .evaluateAll(days =>
      days
        .flatMap(day => [...day.querySelectorAll('.message')])
        .map(message => message.querySelector('p')?.textContent),
    )
/** Returns the numbers of the messages in the viewport. */
const seen = (page: Page) =>
  page
    .locator('.message p')
    .evaluateAll(texts =>
      texts
        .filter(
          el =>
            el.checkVisibility() &&
            el.getBoundingClientRect().top > 100 &&
            el.getBoundingClientRect().top < innerHeight,
        )
        .map(el => Number(el.textContent!.split(' ')[1])),
    )
const scrollBy = (page: Page, distance: number) =>
  page.locator('.chat-window-structure__messages-window').evaluate((el, by) => el.scrollBy(0, by), distance)
const placeOf = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).evaluate(el => Math.round(el.getBoundingClientRect().top))

test('text typed without focus goes to the composer, and the other member receives it once', async () => {
  const { owner, member, path } = await openGroupChat(site)
  const { page: ada } = await site.openAs(owner, path)
  const { page: ben } = await site.openAs(member, path)
  await ben.locator('.message-composer').waitFor()
  await ada.locator('.message-composer [contenteditable=true]').waitFor()
  await ada.evaluate(() => (document.activeElement as HTMLElement).blur())

  await ada.keyboard.type('Hello, Ben')
  await ada.keyboard.press('Enter')
  await ben.getByText('Hello, Ben').waitFor()
  await ada.locator('[data-message-id="0"]').waitFor()
  for (const page of [ada, ben]) {
    expect(await shown(page)).toEqual(['Hello, Ben'])
    await page.reload()
    await page.getByText('Hello, Ben').waitFor()
    expect(await shown(page)).toEqual(['Hello, Ben'])
    expect(page.consoleErrors).toEqual([])
  }
})

test('the composer keeps its text, caret and undo history when a new date heading appears', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Kim', 'Lou'])
  vi.setSystemTime(Date.now() - 86_400_000)
  await write(owner, 'Yesterday')
  vi.useRealTimers()
  const { page } = await site.openAs(owner, 'about:blank')
  await page.clock.install()
  await page.goto(path)
  const days = page.getByRole('heading', { level: 2 })
  const expectText = (text: string) => expect.poll(() => composerOf(page).innerText()).toBe(text)
  await page.locator('.message-composer .ProseMirror-focused').waitFor()
  expect(await days.count()).toBe(1)
  await page.keyboard.type('One four')
  for (const _ of 'four') await page.keyboard.press('ArrowLeft')

  await write(member, 'Good morning')
  await page.getByText('Good morning').waitFor()
  expect(await days.count()).toBe(2)
  await page.keyboard.type('two ')
  await page.clock.fastForward(86_400_000)
  await expect.poll(() => days.count()).toBe(3)
  await page.keyboard.type('three ')
  await expectText('One two three four')
  await page.keyboard.press('Control+z')
  await page.keyboard.press('Control+z')
  await expectText('One four')
  expect(page.consoleErrors).toEqual([])
})

test('scrolling up loads older messages, and new messages do not move the visible ones', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Cleo', 'Dan'])
  await write(member, ...count(0, 119))
  const { page } = await site.openAs(owner, path)
  await page.getByText('Number 119').waitFor()
  await expect.poll(() => shown(page)).toEqual(count(70, 119))

  // When older messages load above the oldest one, its author and date move up, but the message stays in place.
  await page.getByRole('region', { name: 'Messages' }).press('Home')
  const oldest = await placeOf(page, 'Number 70')
  await expect.poll(async () => (await shown(page)).length).toBe(100)
  expect(await placeOf(page, 'Number 70')).toBe(oldest)

  while ((await shown(page)).length < 120) {
    await scrollBy(page, -400)
    await page.waitForTimeout(50)
  }
  expect(await shown(page)).toEqual(count(0, 119))

  // Near the oldest message, and then among the newest author's messages, which new ones join.
  for (const [distance, news] of [
    [300, 'News'],
    [-400, 'More news'],
  ] as const) {
    await scrollBy(page, distance)
    await page.waitForTimeout(100)
    const [reading] = await page
      .locator('.message p')
      .evaluateAll(texts => texts.filter(el => el.getBoundingClientRect().top > 300).map(el => el.textContent!))
    const before = await placeOf(page, reading!)
    await write(member, news, `After ${news}`)
    await page.getByRole('button', { name: 'New Messages' }).waitFor()
    // Browsers scroll by whole pixels.
    expect(Math.abs((await placeOf(page, reading!)) - before)).toBeLessThan(2)

    await page.getByRole('button', { name: 'New Messages' }).click()
    await expect.poll(() => page.getByText(`After ${news}`).isVisible()).toBe(true)
    await expect.poll(() => page.locator('.chat-window__scroll-to > *').count()).toBe(0)
  }
  expect(page.consoleErrors).toEqual([])
})

test('the button that scrolls to the end stays inside the window beside the expanded section navigation', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Noel', 'Pina'])
  await write(member, ...count(0, 44))
  const { page } = await site.openAs(owner, path, { viewport: { width: 1240, height: 800 } })
  await page.getByRole('button', { name: 'Expand' }).click()
  await page.getByRole('region', { name: 'Messages' }).press('Home')
  const right = () => page.getByTitle('Scroll to End').evaluate(el => el.getBoundingClientRect().right)
  await expect.poll(right).toBeLessThan(1240)
})

test.each([
  ['', ''],
  [' that was opened by a link to a message', '?message=0'],
])('a busy chat%s keeps only messages near its end, and loads older ones again on scrolling up', async (_, query) => {
  const { owner, member, path, write } = await openGroupChat(site, ['Nia', 'Per'])
  await write(member, 'Number 0')
  const { page } = await site.openAs(owner, path + query)
  await page.getByText('Number 0').waitFor()
  const messages = page.getByRole('region', { name: 'Messages' })
  await messages.press('End')
  await Promise.all(count(1, 519).map(text => write(member, text)))
  await page.getByText('Number 519').waitFor()

  const asked: string[] = []
  site.server.faults.response = call => void asked.push(call)
  while ((await shown(page)).length < 150) {
    await scrollBy(page, -400)
    await page.waitForTimeout(50)
  }
  expect(asked).toContain('GroupGetMessages')
  const texts = await shown(page)
  expect(texts).toEqual(count(520 - texts.length, 519))

  const isAtFirst = () => page.getByText('Number 0', { exact: true }).isVisible()
  while (!(await isAtFirst())) await messages.press('Home')
  await messages.press('End')
  await messages.press('Control+a')
  await write(member, 'Number 520')
  await page.getByText('Number 520').waitFor()
  expect(await page.evaluate(() => String(getSelection()))).toContain('Number 99')
  expect(page.consoleErrors).toEqual([])
})

test('a chat whose newest 500 messages were deleted shows the messages before them', async () => {
  const { owner, member, groupId, path, write } = await openGroupChat(site, ['Nele', 'Pam'])
  await write(member, ...count(0, 9))
  await Promise.all(count(10, 529).map(text => write(member, text)))
  const deletion = P.Chat.MessageChange.State(P.Common.State.Inactive())
  await Promise.all(count(10, 529).map((_, at) => member.changeMessage(groupId, at + 10, deletion)))
  const { page } = await site.openAs(owner, path)
  await expect.poll(() => shown(page)).toEqual(count(0, 9))
  expect(page.consoleErrors).toEqual([])
})

test('the editor of a message stays open and focused while many new messages arrive', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Nils', 'Pia'])
  await write(owner, 'See you at')
  const { page } = await site.openAs(owner, path)
  await page.getByText('See you at').hover()
  await page.getByRole('button', { name: 'Edit' }).click()
  await page.locator('.message--editing .ProseMirror-focused').waitFor()
  await write(member, ...count(1, 60))
  await page.getByText('Number 60').waitFor()
  await page.keyboard.type(' six')
  await page.keyboard.press('Enter')
  await page.getByText('See you at six').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('older messages still show if the user returns to the end while they are loading', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Nora', 'Pit'])
  await write(member, ...count(0, 159))
  const { page } = await site.openAs(owner, path)
  await expect.poll(() => shown(page)).toEqual(count(110, 159))
  site.server.faults.response = () => ({ delay: 500 })
  await page.getByRole('region', { name: 'Messages' }).press('Home')
  await page.getByTitle('Scroll to End').click()
  await expect.poll(() => shown(page)).toEqual(count(60, 159))
})

test('the scroll position stays when a message far below the viewport is deleted', async () => {
  const { owner, member, groupId, path, write } = await openGroupChat(site, ['Ivy', 'Jim'])
  await write(member, ...count(0, 44))
  const { page } = await site.openAs(owner, path)
  await expect.poll(() => shown(page)).toEqual(count(0, 44))
  await page.getByRole('region', { name: 'Messages' }).press('Home')
  await page.waitForTimeout(100)
  const before = await placeOf(page, 'Number 3')
  await member.changeMessage(groupId, 42, P.Chat.MessageChange.State(P.Common.State.Inactive()))
  await page.getByText('Number 42').waitFor({ state: 'detached' })
  await page.waitForTimeout(100)
  expect(Math.abs((await placeOf(page, 'Number 3')) - before)).toBeLessThan(2)
  expect(page.consoleErrors).toEqual([])
})

test('the scroll position stays when the linked message is deleted and new ones arrive', async () => {
  const { owner, member, groupId, path, write } = await openGroupChat(site, ['Ida', 'Jon'])
  await write(member, ...count(0, 119))
  const { page } = await site.openAs(owner, `${path}?message=60`)
  await page.getByText('Number 119').waitFor({ state: 'attached' })
  await member.changeMessage(groupId, 60, P.Chat.MessageChange.State(P.Common.State.Inactive()))
  await page.getByText('Number 60').waitFor({ state: 'detached' })
  const place = await placeOf(page, 'Number 62')
  await write(member, ...count(120, 139))
  await page.getByText('Number 139').waitFor({ state: 'attached' })
  await expect.poll(() => placeOf(page, 'Number 62')).toBe(place)
})

test('the wheel scrolls from a linked message by the exact distance while new messages arrive', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Ina', 'Jens'])
  await write(member, ...count(0, 119))
  const { page } = await site.openAs(owner, `${path}?message=60`)
  await page.getByText('Number 119').waitFor({ state: 'attached' })
  const place = await placeOf(page, 'Number 60')
  await page.getByText('Number 60').hover()
  await page.mouse.wheel(0, 1)
  await write(member, ...count(120, 139))
  await page.mouse.wheel(0, 100)
  await write(member, ...count(140, 159))
  await page.getByText('Number 159').waitFor({ state: 'attached' })
  await expect.poll(() => placeOf(page, 'Number 60')).toBe(place - 101)
})

test('the scroll position stays when the browser has already adjusted it for a new message', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Iris', 'Jost'])
  await write(member, ...count(0, 119))
  const { page } = await site.openAs(owner, path)
  await page.getByText('Number 119').waitFor()
  const messages = page.getByRole('region', { name: 'Messages' })
  const height = () => messages.evaluate(el => el.scrollHeight)
  const initialHeight = await height()
  await scrollBy(page, -400)
  // This shows older messages, too, whose height must not count as that of the new one.
  await expect.poll(height).toBeGreaterThan(initialHeight + 1000)
  const [first] = await seen(page)
  // Adjusts the scroll position as Chromium does during touch scrolling, which a test can't time.
  await messages.evaluate(el => {
    const height = el.scrollHeight
    const follow = () => {
      if (el.scrollHeight < height + 1000) return requestAnimationFrame(follow)
      el.scrollBy(0, height - el.scrollHeight)
    }
    follow()
  })
  await write(member, 'So much to tell '.repeat(500))
  await page.getByText('So much to tell').waitFor({ state: 'attached' })
  await page.waitForTimeout(100)
  expect((await seen(page))[0]).toBe(first)
})

test('the wheel scrolls messages of several lines by the exact distance', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Ines', 'Jan'])
  for (let at = 0; at < 260; at += 4)
    await write(
      at % 8 ? owner : member,
      ...count(at, at + 3).map((text, more) => `${text} and so on`.repeat(1 + more * 12)),
    )
  const { page } = await site.openAs(owner, path)
  const composer = page.locator('.message-composer')
  const end = () => composer.evaluate(el => el.getBoundingClientRect().top)
  await page.getByText('Number 259').first().waitFor()
  const before = await end()
  await page.mouse.move(640, 400)
  for (let notch = 0; notch < 40; notch++) {
    await page.mouse.wheel(0, -120)
    // No measurements in between: they would force a layout that the browser otherwise delays.
    await page.waitForTimeout(50)
  }
  await expect.poll(async () => Math.round((await end()) - before)).toBe(40 * 120)
})

test('keys scroll the chat while the empty composer has the focus', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Ilse', 'Jupp'])
  await write(member, ...count(0, 119))
  const { page } = await site.openAs(owner, path)
  await page.getByText('Number 119').waitFor()
  await composerOf(page).focus()
  await page.keyboard.press('PageUp')
  const scrolledPages = () =>
    page.getByRole('region', { name: 'Messages' }).evaluate(el => -el.scrollTop / el.clientHeight)
  expect(await scrolledPages()).toBeCloseTo(0.875, 2)
  await page.getByTitle('Scroll to End').waitFor()
  const place = await placeOf(page, 'Number 95')
  const scrollUp = async () => {
    await page.keyboard.press('ArrowUp')
    return placeOf(page, 'Number 95')
  }
  await expect.poll(scrollUp).toBeGreaterThan(place)
  await page.getByText('Number 20').waitFor({ state: 'attached' })
  await composerOf(page).evaluate(el => el.focus({ preventScroll: true }))
  await page.keyboard.press('Home')
  expect(await seen(page)).toContain(20)
  await page.keyboard.type('Yes')
  await expect.poll(() => composerOf(page).innerText()).toBe('Yes')
})

test('copying selected messages includes author names, and messages far outside the viewport', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Mai', 'Noa'])
  vi.setSystemTime(Date.now() - 86_400_000)
  await write(owner, ...count(0, 129))
  vi.useRealTimers()
  await write(member, ...count(130, 259))
  const { page } = await site.openAs(owner, `${path}?message=0`)
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  const message = (number: number) => page.getByText(`Number ${number}`, { exact: true })
  const copied = async () => {
    await page.keyboard.press('Control+c')
    const text = await page.evaluate(() => navigator.clipboard.readText())
    return text.split('\n').filter(line => !/, \d{4}$/.test(line))
  }
  const all = ['Mai', ...count(0, 129), 'Noa', ...count(130, 259)]

  // The start of a selection stays in the page while the user scrolls to its end.
  await expect.poll(() => page.locator('.message-slice').count()).toBe(26)
  await message(1).click()
  await scrollBy(page, 1e6)
  // On a busy page, `selectionchange` fires only after the keys that copy the selection.
  await page.evaluate(() => {
    addEventListener('selectionchange', event => event.stopPropagation(), { capture: true, once: true })
  })
  await message(259).click({ modifiers: ['Shift'] })
  expect((await copied()).slice(1, -1)).toEqual(all.slice(3, -1))

  // Drags the selection beyond the oldest message, out of the chat.
  await scrollBy(page, -1e6)
  await message(2).click()
  await page.mouse.down()
  await page.mouse.move(600, 10, { steps: 5 })
  await page.mouse.up()
  await expect.poll(async () => (await copied()).slice(0, 3)).toEqual(all.slice(0, 3))

  await message(2).click()
  await message(200).waitFor({ state: 'detached' })
  await page.keyboard.press('Control+a')
  expect(await copied()).toEqual(all)
  expect(page.consoleErrors).toEqual([])
})

test('a message link scrolls to its message, however old, or says that there is none', async () => {
  const { owner, member, path, write } = await openGroupChat(site, ['Eva', 'Finn'])
  const texts = count(0, 699)
  // The linked message is among many by the same author.
  await write(owner, ...texts.slice(0, 300))
  for (let at = 300; at < texts.length; at += 5) await write(at % 2 ? owner : member, ...texts.slice(at, at + 5))
  const { page } = await site.openAs(owner, `${path}?message=60`)
  const target = page.locator('[data-message-id="60"]')
  const isCentered = () =>
    target.evaluate(el => Math.abs(el.getBoundingClientRect().top - innerHeight / 2) < innerHeight / 4)
  await target.waitFor()
  await expect.poll(isCentered).toBe(true)
  await expect.poll(() => target.evaluate(el => el === document.activeElement)).toBe(true)
  // The messages between it and the newest one load afterwards, and render when scrolled into view.
  const runs = page.locator('.messages-by-author:not(.messages-by-author--last)')
  await expect.poll(() => runs.count()).toBe(1 + 400 / 5)
  expect(await isCentered()).toBe(true)
  for (const distance of [0, 2000, 1e6]) {
    await scrollBy(page, distance)
    await page.waitForTimeout(200)
    const numbers = await seen(page)
    expect(numbers.length).toBeGreaterThan(5)
    expect(numbers).toEqual(numbers.map((_, at) => numbers[0]! + at))
  }
  expect((await seen(page)).at(-1)).toBe(699)

  // The message is centered even if all messages were loaded before the chat opens.
  await page.evaluate(() => {
    history.pushState({ ...history.state, position: history.state.position + 1 }, '', '/notifications')
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
  })
  await target.waitFor({ state: 'detached' })
  await page.goBack()
  await target.waitFor()
  await expect.poll(isCentered).toBe(true)

  // Without the link, the chat opens at its end.
  await page.locator('.section-nav a[href$=chat]').click()
  await expect.poll(async () => (await seen(page)).at(-1)).toBe(699)

  await page.goto(`${path}?message=900`)
  await page.getByText('Message Not Found').waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('a chat that failed to load can be retried', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Gus', 'Hana'])
  await write(owner, 'Still here')
  site.refuse('GroupGetMessages', 'Come back later')
  const { page } = await site.openAs(owner, path)
  const again = page.getByRole('button', { name: 'Try Again' })
  await again.waitFor()
  site.resetFaults()
  await again.click()
  await page.getByText('Still here').waitFor()
})
