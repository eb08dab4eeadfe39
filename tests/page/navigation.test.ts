import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { pathOf, signIn, useSite } from './browser.ts'

let page: Page & { consoleErrors: string[] }
const site = useSite({ empty: false })
/** Signs in with an example account that has notifications from two groups. */
beforeEach(async () => {
  page = await site.open('/signIn')
  await signIn(page, 'mira@mirevo.test', 'mirevo-1')
  await page.waitForSelector('.app-wrapper')
}, 30_000)

const entries = () => page.locator('.main-navigation-item').allInnerTexts()
const docked = () =>
  page.locator('.docked-item').evaluateAll(items => items.map(item => item.getAttribute('aria-label')!.split(',')[0]))
const choose = async (group: string, action: string) => {
  await page.getByRole('button', { name: group }).click({ button: 'right' })
  await page.getByText(action).click()
}

test('the dock switches between groups, returns to their last page, and sorts favorites first', async () => {
  await expect.poll(docked).toEqual(['Mira Holm', 'Balcony Gardeners', 'Skylark Studio'])
  await page.click('.docked-item >> nth=1')
  await page.waitForURL('**/groups/*/chat')
  const group = pathOf(page)
  await page.getByRole('dialog', { name: 'Balcony Gardeners' }).getByTitle('Accept').click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.click('.section-nav a[href$=members]')
  await page.click('.docked-item >> nth=0')
  await page.waitForURL('**/friends')
  await page.click('.docked-item >> nth=1')
  await page.waitForURL(`**${group.replace('chat', 'members')}`)

  await choose('Skylark Studio', 'Favorite Group')
  await expect.poll(docked).toEqual(['Mira Holm', 'Skylark Studio', 'Balcony Gardeners'])
  await choose('Balcony Gardeners', 'Close Group')
  await page.waitForURL('**/find')
  await expect.poll(docked).toEqual(['Mira Holm', 'Skylark Studio'])
  expect(await page.locator('.dock-clear-button').count()).toBe(0)
  await choose('Skylark Studio', 'Unfavorite Group')
  await page.waitForSelector('.dock-clear-button')
  expect(page.consoleErrors).toEqual([])
})

test('a link opens even if the mouse moves during the click', async () => {
  const { x, y } = (await page.locator('.main-navigation-item', { hasText: 'Find' }).boundingBox())!
  await page.goto('/friends')
  await page.locator('.section-nav').waitFor()
  await page.mouse.move(x + 20, y + 20)
  await page.mouse.down()
  await page.mouse.move(x + 30, y + 25, { steps: 3 })
  await page.mouse.up()
  await page.waitForURL('**/find')
})

test('a narrow window keeps the open page and moves all navigation to the footer', async () => {
  await page.click('.docked-item >> nth=0')
  await page.waitForURL('**/friends')
  expect(await entries()).toEqual(['Find', 'More'])
  const shown = await page.locator('.app-content__page > *').elementHandle()
  await page.setViewportSize({ width: 1024, height: 800 })
  await expect.poll(entries).toEqual(['Home', 'Market', 'Find', 'More'])
  expect(await page.locator('.header, .sidebar, .app-content .section-nav').count()).toBe(0)
  expect(await shown!.evaluate(element => element.isConnected)).toBe(true)

  const home = page.locator('.main-navigation-item', { hasText: 'Home' })
  const switcher = page.locator('.context-switcher')
  await home.click()
  await switcher.getByText('Friends').waitFor()
  await switcher.getByRole('button', { name: 'Skylark Studio' }).click()
  await page.waitForURL('**/groups/*/chat')
  await switcher.waitFor({ state: 'detached' })
  await home.click()
  await switcher.getByText('Members').click()
  await page.waitForURL('**/groups/*/members')
  await switcher.waitFor({ state: 'detached' })
  await page.locator('.main-navigation-item', { hasText: 'Market' }).click()
  await page.waitForURL('**/groups/*/marketplace/experiences')
  await home.click()
  await page.waitForURL('**/groups/*/marketplace/experiences')
  expect(page.consoleErrors).toEqual([])
})

test('in a narrow window, closing the open group in the context switcher leaves its page', async () => {
  await page.setViewportSize({ width: 420, height: 800 })
  const switcher = page.locator('.context-switcher')
  const openOnGroup = async () => {
    await page.goto('/groups/1/chat')
    await page.locator('.main-navigation-item', { hasText: 'Home' }).click()
    await switcher.getByText('Members').waitFor()
  }
  const waitForPage = async (path: string) => {
    await page.waitForURL(`**${path}`)
    await switcher.waitFor({ state: 'detached' })
  }
  await openOnGroup()
  await switcher.locator('.docked-item--active').click({ button: 'right' })
  await page.getByText('Close Group').click()
  await waitForPage('/find')
  await openOnGroup()
  await switcher.getByRole('button', { name: 'Clear', exact: true }).click()
  await waitForPage('/friends')
})

test('the quick actions can be used by keyboard alone', async () => {
  await page.goto('/groups/1/members')
  await page.waitForSelector('.section-nav')
  await page.keyboard.press('+')
  await page.getByRole('dialog', { name: 'Create' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog', { name: 'Create' }).waitFor({ state: 'detached' })
  await page.waitForFunction(() => document.activeElement?.matches('.qam__trigger'))
  await page.keyboard.press('Enter')
  await page.getByRole('dialog', { name: 'Create' }).waitFor()
  await page.keyboard.press('Tab')
  await page.waitForFunction(() => document.activeElement?.matches('.qam-item-button'))
  await page.keyboard.press('Enter')
  await page.waitForURL('**/invites/create')
  await page.getByRole('dialog', { name: 'Create' }).waitFor({ state: 'detached' })
  expect(page.consoleErrors).toEqual([])
})

test('the quick actions menu covers floating buttons of the page', async () => {
  await page.goto('/groups/1/members/roles/1')
  await page.locator('.group-role-section').last().scrollIntoViewIfNeeded()
  const up = page.locator('.tab-container__scroll-to button')
  await up.waitFor()
  const { x, y, width, height } = (await up.boundingBox())!
  await page.locator('.qam__trigger').click()
  await page.getByRole('dialog', { name: 'Create' }).waitFor()
  const isAbove = ([left, top]: [number, number]) => !!document.elementFromPoint(left, top)?.closest('.qam-menu')
  expect(await page.evaluate(isAbove, [x + width / 2, y + height / 2] as [number, number])).toBe(true)
})
