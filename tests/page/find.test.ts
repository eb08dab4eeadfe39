import { expect, test } from 'vitest'
import * as P from '#protocol'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'

const site = useSite()

test('the search finds profiles by name and opens their cards', async () => {
  const [{ page }] = await Promise.all([site.openAs('Ada', '/find'), site.server.newPerson('Benno')])
  const search = page.getByPlaceholder('Search Mirevo...')
  await search.fill('  ')
  await page.getByRole('heading', { name: 'No Results' }).waitFor()
  await search.fill('enno ')
  await page.getByText('1 Result', { exact: true }).waitFor()
  await page.locator('.search-result', { hasText: 'Benno' }).click()
  await page.locator('.profile-page', { hasText: 'Benno' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await search.fill('')
  expect(await page.locator('.find-section h2').allTextContents()).toEqual(
    ['Groups', 'Plays', 'Library'].map(title => expect.stringContaining(`${title} (0)`)),
  )
  expect(page.consoleErrors).toEqual([])
})

test('in a narrow window, Enter closes the search dialog and shows the results', async () => {
  const { page } = await site.openAs('Cleo', '/find', { viewport: { width: 400, height: 800 } })
  await page.getByRole('button', { name: 'View More' }).click()
  await page.getByPlaceholder('Search...').fill('cleo')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.locator('.search-result', { hasText: 'Cleo' }).first().waitFor()
  expect(page.consoleErrors).toEqual([])
})

test('the search finds a former group member by their new name', async () => {
  const { owner, member, groupId, path, write } = await openGroupChat(site, ['Dora', 'Emil'])
  await write(member, 'Goodbye')
  const { page } = await site.openAs(owner, path)
  await page.locator('.messages-by-author', { hasText: 'Emil' }).waitFor()
  await member.changeMember(groupId, member, P.Group.MemberChange.Left())
  const change = P.Account.AccountChange.Profile(P.Account.ProfileChange.Name(new P.Common.Name('Zeno')))
  await member.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: member.accountId, change }))
  await page.click('#navigation_Find a')
  await page.getByPlaceholder('Search Mirevo...').fill('zeno')
  await page.locator('.search-result', { hasText: 'Zeno' }).waitFor()
})
