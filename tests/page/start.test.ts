import { expect, test } from 'vitest'
import { findAccessibilityViolations, pathOf, useSite } from './browser.ts'

const site = useSite()

test('a start or reload with a session opens the page without a detour through other pages', async () => {
  const { page } = await site.openAs('Ada', '/friends')
  const shown: string[] = []
  page.on('framenavigated', frame => shown.push(new URL(frame.url()).pathname))
  const isOpen = async () => {
    for (const part of ['.header', '.sidebar', '.app-content']) await page.locator(part).waitFor()
    expect(await page.title()).toBe('Friends | Mirevo')
  }
  await isOpen()
  await page.reload()
  await isOpen()
  await page.goto('/')
  await isOpen()
  expect(new Set(shown)).toEqual(new Set(['/friends', '/']))
  expect(pathOf(page)).toBe('/friends')
  expect(page.consoleErrors).toEqual([])
})

test('the page can be used while the start screen is fading out', async () => {
  const { page } = await site.openAs('Ada', 'about:blank')
  await page.addInitScript(() => {
    // Makes the start screen fade out for a minute.
    addEventListener('DOMContentLoaded', () => document.documentElement.style.setProperty('--ui-base', '60s'))
  })
  await page.goto('/friends')
  await page.getByRole('link', { name: 'Notifications' }).click()
  await expect.poll(() => pathOf(page)).toBe('/notifications')
  expect(await page.locator('.initialization-screen').count()).toBe(1)
})

test('the sign-in page loads no code of the editor or of other pages', async () => {
  const page = await site.open('/icon.svg')
  const scripts: Promise<string>[] = []
  page.on('response', response => {
    if (response.url().endsWith('.js')) scripts.push(response.text())
  })
  await page.goto('/signIn')
  await page.locator('.sign-in-form').waitFor()
  const code = (await Promise.all(scripts)).join('\n')
  const found = (names: string[]) => names.filter(name => code.includes(name))
  expect(found(['sign-in-form', 'ProseMirror', 'sign-up-form', 'friends-view', 'group-members-view'])).toEqual([
    'sign-in-form',
  ])
})

test.each(['light', 'dark'] as const)('the first pages are accessible in the %s theme', async colorScheme => {
  const guest = await site.open('/signIn', { colorScheme, reducedMotion: 'reduce' })
  await guest.locator('.sign-in-form').waitFor()
  expect(await guest.evaluate(() => document.documentElement.dataset.colorScheme)).toBe(colorScheme)
  expect(await findAccessibilityViolations(guest)).toEqual([])
  const { page } = await site.openAs(`Ada${colorScheme}`, '/friends', { colorScheme, reducedMotion: 'reduce' })
  await page.locator('.section-nav').waitFor()
  expect(await findAccessibilityViolations(page)).toEqual([])
})
