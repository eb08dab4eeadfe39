import { expect, test } from 'vitest'
import { pathOf, useSite } from './browser.ts'

const site = useSite()

test('a first start leads to the sign-in', async () => {
  const page = await site.open()
  await page.waitForURL('**/signIn')
  expect(page.problems).toEqual([])
})

test('a session', async () => {
  const { page } = await site.openAs('Ada', '/settings')
  await page.waitForSelector('.app-wrapper')
  expect(pathOf(page)).toBe('/settings')
  expect(page.problems).toEqual([])
})
