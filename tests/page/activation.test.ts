import { expect, test } from 'vitest'
import { refuse } from '#server/refusal.ts'
import { mailedLinkParams } from '#server/testing.ts'
import { fillIn, pathOf, useSite } from './browser.ts'

const site = useSite()

test('a new user can sign in through the mailed activation link and a mailed one-time code', async () => {
  const address = 'noor@example.org'
  const page = await site.open('/signUp')
  await fillIn(page, { Name: 'Noor', 'Email Address': address, Password: 'Correct-horse-1' })
  await page.keyboard.press('Enter')
  await page.getByText(`An activation email has been sent to ${address}.`).waitFor()
  await page.goto(`/activate?${await mailedLinkParams(site.server, address)}`)
  await page.getByText('Your account has been activated!').waitFor()
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.waitForURL('**/find')
  await page.locator('.app-wrapper').waitFor()

  const phone = await site.open('/signIn')
  await phone.getByText('One Time Code').click()
  await phone.getByLabel(/^Email Address/).fill(address)
  await phone.getByRole('button', { name: 'Get One Time Code' }).click()
  await phone.getByText('One Time Code Requested').waitFor()
  const link = `/oneTimeCode?${await mailedLinkParams(site.server, address)}`
  await phone.goto(link)
  await phone.waitForURL('**/find')
  await phone.locator('.app-wrapper').waitFor()
  expect([...page.consoleErrors, ...phone.consoleErrors]).toEqual([])

  const second = await phone.context().newPage()
  await second.goto(link)
  await second.getByText('Error Signing In').waitFor()
  await second.getByRole('button', { name: 'Sign In' }).click()
  await second.waitForURL('**/find')

  const other = await site.open(link)
  await other.getByText('Error Signing In').waitFor()
  await other.getByText('The email address, password or code is wrong').waitFor()
  await other.getByRole('button', { name: 'Sign In' }).click()
  await other.locator('.sign-in-form').waitFor()
})

test('the activation mail can be sent again from several pages, and a used link says so', async () => {
  const [address, password] = ['iris@example.org', 'Correct-horse-1']
  const mails = async () => (await (await fetch(`${site.server.address}/mail.json?to=${address}`)).json()).length
  const page = await site.open('/signUp')
  const signUp = async () => {
    await fillIn(page, { Name: 'Iris', 'Email Address': address, Password: password })
    await page.keyboard.press('Enter')
    await page.getByText(`An activation email has been sent to ${address}.`).waitFor()
  }
  await signUp()
  await page.getByRole('button', { name: 'Resend' }).click()
  await page.getByRole('status').waitFor()
  expect(await mails()).toBe(2)

  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('input[type="password"]:focus').waitFor()
  await page.keyboard.type(password)
  await page.keyboard.press('Enter')
  await page.getByText('This account is not active yet.').waitFor()
  await page.goto('/signUp')
  await signUp()
  expect(await mails()).toBe(3)

  await page.reload()
  await page.getByRole('button', { name: 'Resend' }).click()
  await page.waitForURL('**/resendActivation')
  await page.getByRole('textbox').fill(address)
  await page.getByRole('button', { name: 'Resend' }).click()
  const isSent = page.getByText(`If we have an activation waiting for ${address}`)
  await isSent.waitFor()
  // The second click of a double click must neither send another mail nor leave the page.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  expect([await mails(), await isSent.isVisible()]).toEqual([4, true])

  const link = `/activate?${await mailedLinkParams(site.server, address)}`
  await page.goto(link)
  await page.getByText('Your account has been activated!').waitFor()
  await page.goto(link)
  await page.getByText('This account is already active.').waitFor()
})

test('a start that the server refuses can be retried', async () => {
  const { page } = await site.openAs('Otto', '/icon.svg')
  site.server.faults.response = call =>
    call === 'AggregateBoot' ? { refuse: refuse.unimplemented('Not now') } : undefined
  await page.goto('/friends')
  await page.waitForURL('**/retry')
  const retry = page.getByRole('button', { name: 'Retry' })
  await retry.click()
  await retry.and(page.locator(':enabled')).waitFor()
  expect(pathOf(page)).toBe('/retry')
  site.resetFaults()
  await retry.click()
  await page.waitForURL('**/find')
  await page.locator('.app-wrapper').waitFor()
})
