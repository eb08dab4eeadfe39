import type { Locator, Page } from 'playwright-core'
import { expect, test, vi } from 'vitest'
import * as P from '#protocol'
import { calls } from '#protocol/table'
import { messageContent } from '../client/messages.ts'
import { pathOf, useSite } from './browser.ts'
import { useFaultyProxy } from './faultyProxy.ts'
import { composerOf, focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()
const proxy = useFaultyProxy(site)

const message = (page: Page, text: string) => page.locator('.message', { hasText: text })
/**
 * Runs `act` while the page receives nothing, and then cuts its connection. Until the cut, the connection seems
 * alive: a page that is disconnected for four seconds would wait for the user to reconnect.
 */
async function withoutDelivery(act: () => Promise<unknown>) {
  proxy.stopDelivery()
  await act()
  proxy.disconnect()
}
const notice = (page: Page, text: string) => page.locator('.fullscreen-notice', { hasText: text })
const failure = (page: Page) => page.locator('.message__failure')

const WIDE = { width: 1400, height: 900 }
const NARROW = { width: 420, height: 900 }
const WINDOWS = [
  ['wide', WIDE],
  ['narrow', NARROW],
] as const

/** Opens the chat of a group with two members. The owner's page is connected through the proxy. */
async function openChat(viewport = WIDE) {
  const chat = await openGroupChat(site)
  const { page } = await site.openAs(chat.owner, chat.path, { baseURL: proxy.address, viewport })
  await focusComposer(page)
  const send = async (text: string) => {
    await focusComposer(page)
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
  }
  return { ...chat, page, send }
}

test.each(WINDOWS)('in a %s window, a message appears once when its response was lost', async (_, size) => {
  const { page, send, write, member } = await openChat(size)
  proxy.faults.dropNext.toPage = 2
  await send('Who waters today?')
  await expect.poll(() => proxy.faults.dropNext.toPage).toBe(0)
  proxy.disconnect()
  await write(member, 'I do')
  await message(page, 'I do').waitFor()
  await failure(page).waitFor({ state: 'detached' })
  expect(await message(page, 'Who waters today?').count()).toBe(1)
})

test.each(WINDOWS)('in a %s window, a silently dead connection is detected and replaced', async (_, size) => {
  const { page, send, write, member } = await openChat(size)
  proxy.stopDelivery()
  await write(member, 'Are you there?')
  await send('I am')
  await message(page, 'Are you there?').waitFor({ timeout: 20_000 })
  await failure(page).getByRole('button', { name: 'Try Again' }).click()
  await failure(page).waitFor({ state: 'detached' })
  expect(await message(page, 'I am').count()).toBe(1)

  // A user who only reads gets the new message when returning to the page.
  proxy.stopDelivery()
  await write(member, 'Good')
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await message(page, 'Good').waitFor({ timeout: 20_000 })
})

test('a connection that dies right after delivering the baseline is detected and replaced', async () => {
  const { page, write, member } = await openChat()
  // On a slow connection, the page's requests after the baseline are still pending when the connection dies.
  proxy.faults.delay = { toServer: 100, toPage: 100 }
  let hasBaseline = false
  const stopAfterBaseline = ({ payload }: { payload: string | Buffer }) => {
    if (hasBaseline || P.readFrame(new Uint8Array(payload as Buffer)).call !== calls.AggregateBoot.id) return
    hasBaseline = true
    proxy.stopDelivery()
  }
  page.on('websocket', socket => socket.on('framereceived', stopAfterBaseline))
  proxy.disconnect()
  await expect.poll(() => hasBaseline).toBe(true)
  await write(member, 'Are you there?')
  await message(page, 'Are you there?').waitFor({ timeout: 20_000 })
})

test('data whose request was interrupted by a lost connection loads after reconnecting', async () => {
  const { owner, path, write, member } = await openGroupChat(site)
  await write(member, 'Hello')
  const interrupted = new Set<string>()
  site.server.faults.response = call => {
    if (!['GroupGetMessages', 'AccountGetDevices'].includes(call) || interrupted.has(call)) return
    interrupted.add(call)
    proxy.disconnect()
  }
  const { page } = await site.openAs(owner, path, { baseURL: proxy.address })
  await message(page, 'Hello').waitFor()
  await page.goto('/settings/devices')
  await page.getByText('This Device').waitFor()
  expect([interrupted.size, await page.locator('.alert-component').count()]).toEqual([2, 0])
})

test.each([
  ['mouse', WIDE],
  ['keyboard', NARROW],
])('after hanging handshakes, "Reconnect" works immediately by %s', async (by, size) => {
  const { page, write, member } = await openChat(size)
  const reconnect = page.getByRole('button', { name: 'Reconnect' })
  proxy.faults.handshakes = 'hang'
  proxy.disconnect()
  await reconnect.waitFor()
  await write(member, 'Where are you?')
  await page.waitForTimeout(2000)
  proxy.resetFaults()
  if (by === 'mouse') await reconnect.click()
  else await page.keyboard.press('Enter')
  await message(page, 'Where are you?').waitFor()
})

test.each(WINDOWS)('in a %s window, typing continues during a short disconnection', async (_, size) => {
  const { page, write, member } = await openChat(size)
  proxy.faults.delay = { toServer: 700, toPage: 700 }
  proxy.disconnect()
  await write(member, 'Slowly')
  const text = 'What is typed meanwhile stays'
  await page.keyboard.type(text, { delay: 250 })
  expect((await composerOf(page).innerText()).trim()).toBe(text)
  await message(page, 'Slowly').waitFor()
})

test('messages are marked as read only when visible, not by reconnecting or in a hidden window', async () => {
  const { owner, member, path, write } = await openGroupChat(site)
  await write(member, ...Array.from({ length: 45 }, (_, at) => `Number ${at}`))
  const unread = () => {
    const account = owner.accountId.value
    const told = site.server.data.notifications.values({ start: [account, 0], end: [account, Infinity] })
    return told.filter(({ read }) => !read).length
  }
  let receipts = 0
  site.server.faults.response = call => void (call === 'AccountChangeAccount' && receipts++)
  const { page } = await site.openAs(owner, path, { baseURL: proxy.address })
  await message(page, 'Number 44').waitFor()
  await expect.poll(unread).toBeLessThan(45)
  await page.waitForTimeout(500)
  const above = unread()
  expect([above > 20, receipts]).toEqual([true, 1])

  proxy.disconnect()
  await write(member, 'Here again')
  await message(page, 'Here again').waitFor()
  await expect.poll(unread).toBe(above)

  const setPage = (state: string) =>
    page.evaluate(visibilityState => {
      Object.defineProperty(document, 'visibilityState', { configurable: true, value: visibilityState })
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
    }, state)
  await setPage('hidden')
  await write(member, 'Nobody there?')
  await message(page, 'Nobody there?').waitFor()
  await page.waitForTimeout(500)
  expect(unread()).toBe(above + 1)
  await setPage('visible')
  await expect.poll(unread).toBe(above)
  expect(receipts).toBe(3)
})

test('after an outage a chat shows all missed messages, edits and deletions, however old', async () => {
  const { owner, member, groupId, path, write } = await openGroupChat(site)
  const { Element, State } = P.Chat.MessageChange
  const texts = (what: string, count: number) => Array.from({ length: count }, (_, at) => `${what} ${at}.`)
  await write(member, ...texts('Number', 120))
  const { page } = await site.openAs(owner, `${path}?message=10`, { baseURL: proxy.address })
  await message(page, 'Number 10.').waitFor()
  await message(page, 'Number 119.').waitFor()

  await withoutDelivery(async () => {
    await member.changeMessage(groupId, 10, Element(messageContent('Other words')))
    await member.changeMessage(groupId, 11, State(P.Common.State.Inactive()))
    await member.changeMessage(groupId, 90, Element(messageContent('Later words')))
    await write(member, ...texts('Missed', 70))
  })
  await message(page, 'Other words').waitFor()
  await message(page, 'Number 11.').waitFor({ state: 'detached' })
  await message(page, 'Missed 0.').waitFor()
  await page.locator('.message[data-message-id="90"]').scrollIntoViewIfNeeded()
  await message(page, 'Later words').waitFor()
  const ids = await page
    .locator('.message')
    .evaluateAll(all => all.map(el => Number((el as HTMLElement).dataset.messageId)))
  expect(ids).toEqual(Array.from({ length: 190 }, (_, id) => id).filter(id => id !== 11))
})

test('the scroll position in older messages stays when many missed ones load after an outage', async () => {
  const { owner, member, path, write } = await openGroupChat(site)
  const texts = (what: string) => Array.from({ length: 120 }, (_, at) => `${what} ${at}.`)
  await write(member, ...texts('Number'))
  const { page } = await site.openAs(owner, path, { baseURL: proxy.address })
  await message(page, 'Number 119.').waitFor()
  const read = message(page, 'Number 5.')
  const messages = page.locator('.chat-window-structure__messages-window')
  const toOldest = () => messages.evaluate(el => el.scrollTo(0, -el.scrollHeight))
  await expect.poll(() => toOldest().then(() => read.count())).toBe(1)
  await page.waitForTimeout(500)
  const place = async () => (await read.boundingBox())!.y
  const before = await place()

  await withoutDelivery(() => write(member, ...texts('Missed')))
  await page.getByRole('button', { name: 'New Messages' }).waitFor()
  await page.waitForTimeout(1000)
  expect(Math.abs((await place()) - before)).toBeLessThan(3)
})

test('a session that fails to resume at first resumes later, and keeps the typed text', async () => {
  const { page, write, member } = await openChat()
  await page.keyboard.type('Half a ')
  proxy.faults.handshakes = 'fail'
  proxy.disconnect()
  await notice(page, 'Disconnected').waitFor()
  proxy.resetFaults()
  proxy.faults.dropNext.toServer = 2
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await notice(page, 'reconnecting').waitFor()
  await notice(page, 'Disconnected').waitFor()
  await notice(page, '').waitFor({ state: 'detached', timeout: 20_000 })
  await page.keyboard.type('sentence')
  await page.keyboard.press('Enter')
  await message(page, 'Half a sentence').waitFor()
  await write(member, 'Are you there?')
  await message(page, 'Are you there?').waitFor()
})

test('a slow baseline is requested only once and not reported as a failure', async () => {
  const patience = { timeout: 25_000 }
  const ada = await site.server.newPerson('Ada')
  let isThere = false
  site.server.faults.response = call => {
    isThere ||= call === 'ReactionGetReactables'
    return call === 'AggregateBoot' ? { delay: 7000 } : undefined
  }
  const { page } = await site.openAs(ada, '/friends', { baseURL: proxy.address })
  const onNotice = vi.fn()
  notice(page, '')
    .waitFor({ timeout: 60_000 })
    .then(onNotice, () => {})
  await expect.poll(() => isThere, patience).toBe(true)

  let requests = 0
  const countBoots = ({ payload }: { payload: string | Buffer }) => {
    if (P.readFrame(new Uint8Array(payload as Buffer)).call === calls.AggregateBoot.id) requests++
  }
  page.on('websocket', socket => socket.on('framesent', countBoots))
  proxy.disconnect()
  const interim = page.locator('.client-disconnection__interim')
  await interim.waitFor()
  await interim.waitFor({ state: 'detached', ...patience })
  expect([requests, onNotice.mock.calls]).toEqual([1, []])
})

test('an unresponsive server at the start is reported, and "Reconnect" opens the page', async () => {
  proxy.faults.dropNext.toServer = 2
  const { page } = await site.openAs('Cy', '/friends', { baseURL: proxy.address })
  await notice(page, 'Something went wrong').waitFor()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await notice(page, '').waitFor({ state: 'detached' })
  await page.locator('.app-wrapper').waitFor()
})

test('the page connects even if the first handshake hangs', async () => {
  proxy.faults.handshakes = 'hang'
  const { page } = await site.openAs('Bo', '/friends', { baseURL: proxy.address })
  proxy.resetFaults()
  await page.locator('.app-wrapper').waitFor()
  await notice(page, '').waitFor({ state: 'detached' })
})

test('a form whose save is interrupted by a lost connection is saved after reconnecting, and closes', async () => {
  const { owner, path, write } = await openGroupChat(site, ['Ada', 'Ben'])
  await write(owner, 'Hello')
  const { page } = await site.openAs(owner, path, { baseURL: proxy.address })

  /** Submits a text while nothing reaches the server, and then cuts the connection. */
  async function save(field: Locator, text: string) {
    proxy.stopDelivery()
    await field.fill(text)
    await field.press('Enter')
    await page.waitForTimeout(100)
    proxy.disconnect()
  }
  const author = page.locator('.messages-by-author').getByRole('button', { name: 'Ada' }).first()
  await author.click()
  const caption = page.getByLabel('Caption')
  await save(caption, 'Watering')
  const told = () => site.server.data.accounts.get(owner.accountId.value)!.profile!.statusMessage?.value
  await expect.poll(told).toBe('Watering')
  expect(await caption.inputValue()).toBe('Watering')

  await page.goto(`${path.replace('chat', 'members')}/roles/create`)
  const role = page.getByLabel('Name')
  await role.fill('Gardener')
  await role.press('Enter')
  await page.getByRole('button', { name: 'Edit' }).click()
  await save(role, 'Head gardener')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.locator('.tab-container').getByText('Head gardener', { exact: true }).first().waitFor()
  expect(await page.locator('.alert-component').count()).toBe(0)
})

test('creating a group works once when the response is lost, and can be retried if the request is lost', async () => {
  const { page, person } = await site.openAs('Fay', '/groups', { baseURL: proxy.address })
  const names = () => {
    const { groups } = site.server.data.accounts.get(person.accountId.value)!
    return Array.from(groups?.keys() ?? [], id => site.server.data.groups.get(id.value)!.profile!.name!.value)
  }
  const form = page.getByRole('dialog')
  async function begin(name: string) {
    await page.locator('.app-wrapper').waitFor()
    await page.keyboard.press('+')
    await page.locator('.qam-menu').getByText('Group', { exact: true }).click()
    await form.getByLabel('Name').fill(name)
  }
  const create = () => form.getByRole('button', { name: 'Create', exact: true }).click()
  await begin('Chess')
  site.server.faults.response = call => {
    if (call !== 'GroupChangeGroup') return
    site.resetFaults()
    return { drop: true, close: true }
  }
  await create()
  await page.waitForURL(/groups\/\d+\/chat/)
  await form.waitFor({ state: 'detached' })
  expect(names()).toEqual(['Chess'])

  await page.goto('/groups')
  await begin('Cooks')
  proxy.stopDelivery()
  await create()
  await page.waitForTimeout(100)
  proxy.disconnect()
  await form.getByText('The connection was lost before the server responded.').waitFor()
  expect([names(), await form.getByLabel('Name').inputValue()]).toEqual([['Chess'], 'Cooks'])
  await create()
  await page.waitForURL(/groups\/\d+\/chat/)
  expect(names()).toEqual(['Chess', 'Cooks'])
})

test('signing out on a dead connection works immediately, and reaches the server later', async () => {
  const { page, person } = await site.openAs('Dot', '/friends', { baseURL: proxy.address })
  await page.locator('.app-wrapper').waitFor()
  await page.locator('.initialization-screen').waitFor({ state: 'detached' })
  const stateOfDevice = () => {
    const all = [...site.server.data.devices.values()]
    return all.filter(({ emailId }) => emailId!.value === person.requester.identity!.emailId!.value).at(-1)!.state!.is
  }
  proxy.faults.handshakes = 'hang'
  proxy.stopDelivery()
  await page.getByRole('button', { name: 'More' }).click()
  await page.getByText('Sign Out').click()
  await page.waitForURL('**/signIn', { timeout: 5000 })
  expect(stateOfDevice()).toBe('Active')
  proxy.resetFaults()
  await expect.poll(stateOfDevice).toBe('Inactive')
})

/** Simulates a server update: the files of the open page are gone until the page is loaded again. */
async function simulateUpdate(page: Page) {
  const isOld = (url: URL) => url.pathname.startsWith('/assets/')
  await page.route(isOld, route => route.fulfill({ status: 404 }))
  page.on('request', request => request.isNavigationRequest() && void page.unroute(isOld))
}

test('after a server update, opening another page reloads the app, but only if the server responds', async () => {
  const { page, path } = await openChat()
  const members = page.locator('.section-nav a[href$=members]')
  const addresses = (url: URL) => url.origin === proxy.address && !url.pathname.startsWith('/torvel')
  await page.route(addresses, route => route.abort())
  await members.click()
  await page.waitForTimeout(500)
  expect(pathOf(page)).toBe(path)

  await page.unroute(addresses)
  await simulateUpdate(page)
  await members.click()
  await page.locator('.member-component', { hasText: 'Ben' }).waitFor()
  expect(pathOf(page)).toBe(path.replace('chat', 'members'))
})

test('after a server update, opening a menu reloads the app and keeps the draft', async () => {
  const { page } = await openChat()
  await page.keyboard.type('Half a sentence')
  await simulateUpdate(page)
  const more = page.locator('.main-navigation-item', { hasText: 'More' })
  const loaded = page.waitForEvent('load')
  await more.click()
  await loaded
  await more.click()
  await page.getByText('Create Profile').waitFor()
  await expect.poll(() => composerOf(page).textContent()).toBe('Half a sentence')
})
