import { expect, test } from 'vitest'
import { useSite } from './browser.ts'

const site = useSite()

test('the search shows who has such a name, and leads to their card', async () => {
  const [{ page }] = await Promise.all([site.openAs('Ada', '/find'), site.server.newPerson('Benno')])
  const search = page.getByPlaceholder('Search Mirevo...')
  await search.fill('  ')
  await page.getByRole('heading', { name: 'No Results' }).waitFor()
  await search.fill('enn')
  await page.getByText('1 Result', { exact: true }).waitFor()
  await page.locator('.search-result', { hasText: 'Benno' }).click()
  await page.locator('.profile-page', { hasText: 'Benno' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await search.fill('')
  expect(await page.locator('.find-section h2').allTextContents()).toEqual(
    ['Groups', 'Plays', 'Library'].map(title => expect.stringContaining(`${title} (0)`)),
  )
  expect(page.problems).toEqual([])
})

test('in a narrow window Enter leads from the search to what it found', async () => {
  const { page } = await site.openAs('Cleo', '/find', { viewport: { width: 400, height: 800 } })
  await page.getByRole('button', { name: 'View More' }).click()
  await page.getByPlaceholder('Search...').fill('cleo')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.locator('.search-result', { hasText: 'Cleo' }).first().waitFor()
  expect(page.problems).toEqual([])
})
