import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import { PASSWORD, type Person } from '#server/testing.ts'
import { signIn, useSite } from './browser.ts'

const site = useSite()
const fields = (page: Page) => page.locator('.device-preview input')
const namesOf = (page: Page) => fields(page).evaluateAll(all => all.map(field => (field as HTMLInputElement).value))

/** Opens the device settings on a new device with the given name. */
async function openAt(person: Person, name: string) {
  const { page } = await site.openAs(person)
  const id = await page.evaluate(async () => {
    const { shellSecrets } = globalThis as unknown as { shellSecrets: { load(): Promise<{ requester: string }> } }
    return JSON.parse((await shellSecrets.load()).requester).deviceId as number
  })
  const change = P.Auth.DeviceChange.Name(new P.Common.Name(name))
  const deviceId = new P.Id.DeviceId(id)
  await person.call('AccountChangeDevice', new P.Account.ChangeDeviceInput({ deviceId, change }))
  await page.goto('/settings/devices')
  await fields(page).first().waitFor()
  return page
}
async function askToDelete(page: Page, name: string) {
  await page
    .locator('.device-preview')
    .nth((await namesOf(page)).indexOf(name))
    .getByRole('button', { name: 'Delete Device' })
    .click()
  return page.getByRole('dialog', { name: `Delete ${name}` })
}

test('devices can be renamed, and deleting a device signs it out', async () => {
  const person = await site.server.newPerson('Dora')
  const phone = await openAt(person, 'Phone')
  const desk = await openAt(person, 'Desk')

  const unnamed = fields(desk).nth((await namesOf(desk)).indexOf(''))
  await unnamed.fill(' Old laptop ')
  await unnamed.blur()
  // A device that was added later appears without a reload.
  const all = ['Desk', 'Old laptop', 'Phone']
  for (const page of [phone, desk]) await expect.poll(async () => (await namesOf(page)).sort()).toEqual(all)
  await desk.reload()
  await fields(desk).first().waitFor()
  expect((await namesOf(desk)).sort()).toEqual(all)

  const dialogOnPhone = await askToDelete(phone, 'Desk')
  expect(await dialogOnPhone.getByText('You will be signed out on this device.').count()).toBe(0)
  await (await askToDelete(desk, 'Phone')).getByRole('button', { name: 'Delete' }).click()
  await phone.waitForURL('**/signIn')
  await phone.getByText('We could not automatically sign you in.').waitFor()
  // Signing out also closed the dialog that was open there.
  expect(await phone.getByRole('dialog').count()).toBe(0)
  await expect.poll(async () => (await namesOf(desk)).sort()).toEqual(['Desk', 'Old laptop'])

  const question = await askToDelete(desk, 'Desk')
  await question.getByText('You will be signed out on this device.').waitFor()
  await question.getByRole('button', { name: 'Delete' }).click()
  await desk.waitForURL('**/signIn')
  await question.waitFor({ state: 'detached' })
  expect(await desk.getByText('We could not automatically sign you in.').count()).toBe(0)
  await desk.goto('/settings/devices')
  await desk.waitForURL('**/signIn')
  expect([phone.consoleErrors, desk.consoleErrors]).toEqual([[], []])
})

test('signing out in one window signs out the others, which do not disturb the next session', async () => {
  const { page: first } = await site.openAs('Eda', '/friends')
  const second = await first.context().newPage()
  await second.goto('/friends')
  await second.locator('.app-wrapper').waitFor()
  await first.getByRole('button', { name: 'More' }).click()
  await first.getByText('Sign Out').click()
  for (const page of [first, second]) await page.waitForURL('**/signIn')

  const { address } = await site.server.newPerson('Fox')
  await signIn(first, address, PASSWORD)
  await first.waitForURL('**/find')
  site.server.dropConnections()
  await first.reload()
  await second.goto('/friends')
  for (const page of [first, second])
    await page.getByRole('complementary').getByRole('button', { name: 'Fox' }).waitFor()
})

test('a refused device name can be corrected, and a refused deletion can be retried', async () => {
  const page = await openAt(await site.server.newPerson('Rita'), 'Desk')
  site.refuse('AccountChangeDevice', 'Not now')
  const field = fields(page).nth((await namesOf(page)).indexOf('Desk'))
  await field.fill('Throne')
  await field.press('Enter')
  await page.getByText('Not now').waitFor()
  expect(await field.inputValue()).toBe('Throne')
  await field.fill('Desk')
  await field.press('Enter')

  const button = (await askToDelete(page, 'Desk')).getByRole('button', { name: 'Delete' })
  const before = page.consoleErrors.length
  await button.click()
  await expect.poll(() => page.consoleErrors.length).toBe(before + 1)
  expect(await namesOf(page)).toContain('Desk')
  site.resetFaults()
  await button.click()
  await page.waitForURL('**/signIn')
})
