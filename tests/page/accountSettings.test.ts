import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { mailedLinkParams, PASSWORD } from '#server/testing.ts'
import { signIn, useSite } from './browser.ts'

const { BlockedChange, FriendChange, FriendId, InviteRole } = P.Account
const site = useSite()
const SETTINGS = '/me/settings'
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

async function trySignIn(address: string, password: string) {
  const page = await site.open('/signIn')
  await signIn(page, address, password)
  return page
}

test('a changed profile visibility is saved, and a refused change is undone', async () => {
  const { page } = await site.openAs('Ada', SETTINGS)
  const choice = page.getByRole('group', { name: 'Profile Visibility' })
  const isPrivate = () => choice.getByRole('button', { name: /Private/ }).getAttribute('aria-pressed')
  await expect.poll(isPrivate).toBe('false')
  await choice.getByRole('button', { name: /Private/ }).click()
  await expect.poll(isPrivate).toBe('true')
  await page.reload()
  await expect.poll(isPrivate).toBe('true')
  expect(page.consoleErrors).toEqual([])

  site.refuse('AccountChangeAccount', 'Not today.')
  await choice.getByRole('button', { name: /Public/ }).click()
  await page.locator('.profile-settings').getByText('Not today.').waitFor()
  site.resetFaults()
  expect(await isPrivate()).toBe('true')

  // A wrong choice can be corrected before its response arrives, even after visiting another page.
  let changes = 0
  site.server.faults.response = call => {
    if (call === 'AccountChangeAccount') changes++
    return { delay: 2000 }
  }
  await choice.getByRole('button', { name: /Public/ }).click()
  await page.getByRole('link', { name: 'Friends' }).click()
  await choice.waitFor({ state: 'detached' })
  await page.goBack()
  await choice.getByRole('button', { name: /Private/ }).click()
  await expect.poll(() => changes).toBe(2)
})

test('deactivated profiles are listed only on request, and can be reactivated', async () => {
  const { page, person } = await site.openAs('Bea', SETTINGS)
  const { AccountChange, ChangeAccountInput, ProfileChange } = P.Account
  const { accountId } = await person.addProfile('Beatrix')
  const more = page.locator('.main-navigation-item', { hasText: 'More' })
  const others = () => page.locator('.account-drawer-profile:not(.account-drawer-profile--active)').allTextContents()
  const listed = async () => {
    await more.click()
    await page.locator('.account-drawer-profile--active').waitFor()
    const names = await others()
    await page.keyboard.press('Escape')
    await page.locator('.account-drawer-main').waitFor({ state: 'detached' })
    return names
  }
  expect(await listed()).toEqual(['Beatrix'])
  const change = AccountChange.Profile(ProfileChange.State(P.Account.AccountState.Deactivated()))
  await person.call('AccountChangeAccount', new ChangeAccountInput({ accountId, change }))
  await expect.poll(listed).toEqual([])
  await page.getByRole('switch', { name: 'View Deactivated Profiles' }).click()
  await page.reload()
  expect(await listed()).toEqual(['Beatrix'])

  await press(page, 'Deactivate Profile')
  const dialog = page.getByRole('dialog')
  const word = dialog.getByRole('textbox')
  await word.focus()
  // Phone keyboards enter each word by composition.
  const devtools = await page.context().newCDPSession(page)
  for (const text of ['De', 'Deactivate'])
    await devtools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await devtools.send('Input.insertText', { text: 'Deactivate' })
  expect(await word.inputValue()).toBe('DEACTIVATE')
  await press(page, 'Deactivate')
  await dialog.waitFor({ state: 'detached' })
  await press(page, 'Reactivate Profile')
  await page.getByRole('button', { name: 'Deactivate Profile' }).waitFor()
  // The second click of a double click must not open the dialog for deactivating the profile again.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  expect(await dialog.count()).toBe(0)
  expect(page.consoleErrors).toEqual([])
})

test('a blocked user cannot find or befriend the one who blocked them, until unblocked', async () => {
  const [cleo, dan] = [await site.server.newPerson('Cleo'), await site.server.newPerson('Dan')]
  const { page } = await site.openAs(cleo, SETTINGS)
  const blocked = page.locator('.blocked-list')
  await blocked.getByText('You have no accounts blocked.').waitFor()
  const block = BlockedChange.AccountIds(P.Common.EntryChange.Insert(dan.accountId))
  const change = P.Account.AccountChange.Blocked(block)
  const { page: dans } = await site.openAs(dan, '/friends/request')
  const found = dans.locator('.entity-search-result', { hasText: 'Cleo' })
  await found.waitFor()
  await cleo.call('AccountChangeAccount', new P.Account.ChangeAccountInput({ accountId: cleo.accountId, change }))
  const ask = () => dan.changeFriend(FriendId.AccountId(cleo.accountId), FriendChange.Invited(InviteRole.Sender()))
  await found.click()
  await press(dans, 'Send')
  await dans.getByText("This account doesn't accept invitations from you.").waitFor()
  await dans.reload()
  await dans.locator('.entity-search-result').first().waitFor()
  expect(await found.count()).toBe(0)

  await blocked.getByText('Dan').waitFor()
  await press(page, 'Unblock')
  await blocked.getByText('You have no accounts blocked.').waitFor()
  await ask()
  expect(page.consoleErrors).toEqual([])
})

test('a new password is valid only after the server has accepted the change', async () => {
  const { page, person } = await site.openAs('Eva', SETTINGS)
  await press(page, 'Change Password')
  const dialog = page.getByRole('dialog')
  const submit = dialog.getByRole('button', { name: 'Change Password' })
  const field = dialog.getByLabel('New Password*')
  expect(await field.evaluate(input => input === document.activeElement)).toBe(true)
  await field.fill('Longer-than')
  expect(await submit.isDisabled()).toBe(true)
  await field.fill('Longer-than-8')

  site.refuse('AccountChangeEmail', 'Later.')
  await page.keyboard.press('Enter')
  await dialog.getByText('Later.').waitFor()
  site.resetFaults()
  await page.keyboard.press('Enter')
  await dialog.waitFor({ state: 'detached' })

  const old = await trySignIn(person.address, PASSWORD)
  await old.getByText('The email address, password or code is wrong').waitFor()
  const next = await trySignIn(person.address, 'Longer-than-8')
  await next.locator('.app-wrapper').waitFor()
})

test('deleting an account requires the mailed link, which works only once', async () => {
  const { page, person } = await site.openAs('Fay', SETTINGS)
  await press(page, 'Delete Account')
  const dialog = page.getByRole('dialog')
  const [word, button] = [dialog.getByRole('textbox'), dialog.getByRole('button', { name: 'Delete Account' })]
  await word.pressSequentially('delete ')
  expect(await button.isDisabled()).toBe(true)
  await page.keyboard.press('Backspace')
  expect(await word.inputValue()).toBe('DELETE')
  await button.click()
  await page.waitForURL('**/signIn')
  await dialog.waitFor({ state: 'detached' })
  expect(page.consoleErrors).toEqual([])

  const refused = await trySignIn(person.address, PASSWORD)
  await refused.getByText('or the account is not active').waitFor()

  await page.goto('/confirmDeletion')
  await page.getByText('A valid token is required.').waitFor()
  const link = `/confirmDeletion?${await mailedLinkParams(site.server, person.address)}`
  await page.goto(link)
  await page.getByRole('button', { name: 'Delete Account' }).click()
  await page.getByText('Your account has been successfully deleted.').waitFor()
  await page.goto(link)
  await page.getByRole('button', { name: 'Delete Account' }).click()
  await page.getByText('This link is invalid or has already been used.').waitFor()
  expect(await page.getByText('successfully').count()).toBe(0)
})
