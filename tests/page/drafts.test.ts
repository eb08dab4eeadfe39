import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { refuse } from '#server/refusal.ts'
import { PASSWORD, type Person } from '#server/testing.ts'
import * as P from '#protocol'
import { findChromium } from '#app/platform/chromium/findChromium.mjs'
import { BROWSER_ARGS, countRecords, pastePicture, signIn, useSite } from './browser.ts'
import { focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()
const WIDE = { width: 1400, height: 900 }
const NARROW = { width: 420, height: 900 }
const composer = (page: Page) =>
  page.locator('.message-composer [contenteditable=true], .mobile-message-field [contenteditable=true]')
const picture = (page: Page) => composer(page).locator('.m-image-component')
const openAnotherPage = async (page: Page) => {
  await page.getByRole('link', { name: 'Find' }).click()
  await page.waitForURL('**/find')
}

/** Delays all uploads until the test calls `release`. */
async function holdUploads(page: Page) {
  const uploads: string[] = []
  let release!: (status?: number) => void
  const released = new Promise<number | undefined>(resolve => (release = resolve))
  await page.route('**/asset', async route => {
    uploads.push(route.request().method())
    const status = await released
    await (status ? route.fulfill({ status }) : route.continue())
  })
  return { uploads, release }
}

test.each([
  ['wide', WIDE, NARROW],
  ['narrow', NARROW, WIDE],
])('in a %s window, an image keeps uploading while another page is open', async (_, size, other) => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path, { viewport: size })
  const { uploads, release } = await holdUploads(page)
  const open = async () => {
    if (page.viewportSize()!.width === NARROW.width && !(await composer(page).isVisible()))
      await page.getByRole('button', { name: 'Write something...' }).click()
  }
  await composer(page).waitFor({ state: 'attached' })
  await open()
  await composer(page).click()
  await page.keyboard.type('Look')
  await pastePicture(page)
  await picture(page).getByText('Uploading').waitFor()

  await openAnotherPage(page)
  await page.goBack()
  await composer(page).waitFor({ state: 'attached' })
  await open()
  await picture(page).getByText('Uploading').waitFor()
  for (const next of [other, size]) {
    await page.setViewportSize(next)
    await page.waitForTimeout(300)
    await open()
    await picture(page).getByText('Uploading').waitFor()
  }
  await openAnotherPage(page)
  const arrival = page.waitForResponse('**/asset')
  release()
  await arrival
  await page.waitForTimeout(300)
  await page.reload()
  await page.goBack()
  await composer(page).waitFor({ state: 'attached' })
  await open()
  await composer(page).locator('.m-image-component--clickable').waitFor()
  await composer(page).getByText('Look').click()
  await page.keyboard.press('Enter')
  await page.locator('.message', { hasText: 'Look' }).locator('.m-image-component--clickable').waitFor()
  expect(uploads).toEqual(['POST'])
  expect(page.consoleErrors).toEqual([])
})

test('an upload that fails while another page is open shows an error and keeps the draft text', async () => {
  const { owner, path } = await openGroupChat(site)
  const { page } = await site.openAs(owner, path)
  const { release } = await holdUploads(page)
  await composer(page).click()
  await page.keyboard.type('Look')
  await pastePicture(page)
  await picture(page).waitFor()
  await openAnotherPage(page)
  release(503)
  await page.getByText('Image uploading is currently unavailable.').waitFor()
  expect(await page.getByText('Upload Error').count()).toBe(1)
  await page.goBack()
  await composer(page).getByText('Look').waitFor()
  expect(await picture(page).count()).toBe(0)
  expect(await composer(page).locator('.de-unsupported-element').count()).toBe(0)
})

/** Creates another profile for the user, and adds it to the group. */
async function addProfile(person: Person, groupId: P.Id.GroupId, name: string) {
  const profile = await person.addProfile(name)
  const { Accepted, Invited } = P.Group.MemberChange
  await person.changeMember(groupId, profile, Invited(new P.Group.Member({ roleId: new P.Id.RoleId(1) })))
  await profile.changeMember(groupId, profile, Accepted())
}
/** Switches to another profile by keyboard, since a click would take the focus from the composer first. */
async function switchProfile(page: Page, name: string) {
  await page.locator('.main-navigation-item', { hasText: 'More' }).getByRole('button').press('Enter')
  await page.locator('.account-drawer-profile', { hasText: name }).click()
  await page.locator('.account-drawer-main').waitFor({ state: 'detached' })
}

test.each([
  ['wide', WIDE],
  ['narrow', NARROW],
])('in a %s window, drafts and unsent messages stay with the profile that wrote them', async (_, size) => {
  const { owner, groupId, path } = await openGroupChat(site, ['Mia', 'Noa'])
  await addProfile(owner, groupId, 'Work')
  const { page } = await site.openAs(owner, path, { viewport: size })
  const open = async () => {
    if (size === NARROW) await page.getByRole('button', { name: 'Write something...' }).click()
    await composer(page).click()
  }
  await composer(page).waitFor({ state: 'attached' })
  await open()
  site.server.faults.response = call => (call === 'GroupChangeMessage' ? { refuse: refuse.notFound('') } : undefined)
  await page.keyboard.type('From home')
  await page.keyboard.press('Enter')
  const failure = page.locator('.message__failure')
  await failure.waitFor()
  await open()
  await page.keyboard.type('Half a th')
  await switchProfile(page, 'Work')
  await failure.waitFor({ state: 'detached' })
  await open()
  expect((await composer(page).innerText()).trim()).toBe('')
  await page.keyboard.type('At work')

  await switchProfile(page, 'Mia')
  site.resetFaults()
  await failure.getByRole('button', { name: 'Try Again' }).click()
  await failure.waitFor({ state: 'detached' })
  await page.locator('.messages-by-author', { hasText: 'Mia' }).locator('.message', { hasText: 'From home' }).waitFor()
  await open()
  expect((await composer(page).innerText()).trim()).toBe('Half a th')
})

test.each([
  ['wide', WIDE],
  ['narrow', NARROW],
])('in a %s window, a draft survives a reload, and signing out deletes it', async (_, size) => {
  const { owner, path } = await openGroupChat(site, ['Ira', 'Jon'])
  const { page } = await site.openAs(owner, path, { viewport: size })
  const open = async () => {
    await composer(page).waitFor({ state: 'attached' })
    if (size === NARROW) await page.getByRole('button', { name: 'Write something...' }).click()
  }
  await open()
  await composer(page).click()
  await page.keyboard.type('Half a th')
  await page.reload()
  await open()
  await composer(page).getByText('Half a th').waitFor()

  await page.locator('.main-navigation-item', { hasText: 'More' }).click()
  await page.getByText('Sign Out').click()
  await page.waitForURL('**/signIn')
  await expect.poll(() => countRecords(page, 'mirevo-drafts', 'drafts')).toBe(0)
  expect(page.consoleErrors).toEqual([])
})

/** Starts a browser that stores its profile on disk. */
async function startBrowser(profile: string, viewport: typeof WIDE, path: string) {
  const context = await chromium.launchPersistentContext(profile, {
    args: BROWSER_ARGS,
    baseURL: site.server.address,
    executablePath: findChromium(),
    viewport,
  })
  onTestFinished(() => context.close())
  const openPage = async () => {
    const page = await context.newPage()
    await page.goto(path)
    return page
  }
  return {
    openPage,
    /** Crashes the browser, so that it has no time to write anything to disk. */
    async kill() {
      const closed = context.waitForEvent('close')
      const session = await context.newCDPSession(context.pages()[0]!)
      session.send('Browser.crash').catch(() => {})
      await closed
    },
  }
}

test.each([
  ['wide', WIDE],
  ['narrow', NARROW],
])('in a %s window, drafts and unfinished edits survive a browser crash', async (_, size) => {
  const { owner, path, write } = await openGroupChat(site, ['Eli', 'Fay'])
  await write(owner, 'Sent')
  const profile = mkdtempSync(join(tmpdir(), 'mirevo-profile-'))
  onTestFinished(() => rmSync(profile, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 }))
  const edited = (page: Page) => page.locator('.message--editing .ProseMirror, .mobile-message-field .ProseMirror')
  const edit = async (page: Page) => {
    const message = page.locator('.message', { hasText: 'Sent' })
    await message.hover()
    await message.getByRole('button', { name: 'Edit Message' }).click()
    await edited(page).click()
  }

  let browser = await startBrowser(profile, size, '/signIn')
  let page = await browser.openPage()
  await signIn(page, owner.address, PASSWORD)
  await page.waitForURL('**/find')
  await page.goto(path)
  await focusComposer(page)
  await page.keyboard.type('Half a th')
  await page.waitForTimeout(1500)
  await browser.kill()

  browser = await startBrowser(profile, size, path)
  page = await browser.openPage()
  await focusComposer(page)
  expect((await composer(page).innerText()).trim()).toBe('Half a th')
  await edit(page)
  await page.keyboard.press('End')
  await page.keyboard.type(' and changed')
  await page.waitForTimeout(1500)
  await browser.kill()

  browser = await startBrowser(profile, size, path)
  page = await browser.openPage()
  await edit(page)
  expect((await edited(page).innerText()).trim()).toBe('Sent and changed')
})

test('an empty composer shows the draft that is written in another window', async () => {
  const { owner, path } = await openGroupChat(site, ['Gus', 'Hal'])
  const { page } = await site.openAs(owner, path)
  const other = await page.context().newPage()
  await other.goto(path)
  await focusComposer(other)
  await focusComposer(page)
  await page.keyboard.type('Half a th')
  await composer(other).getByText('Half a th').waitFor()
  await other.keyboard.type('ought')
  await openAnotherPage(other)
  await composer(page).getByText('Half a thought').waitFor()
  await page.keyboard.press('Enter')
  await other.goBack()
  await expect.poll(async () => (await composer(other).innerText()).trim()).toBe('')
})
