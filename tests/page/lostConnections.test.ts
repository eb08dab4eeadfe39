import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { useSite } from './browser.ts'
import { openGroupChat } from './groupChat.ts'
import { useRelay } from './relay.ts'

const site = useSite()
const relay = useRelay(site)

const message = (page: Page, text: string) => page.locator('.message', { hasText: text })
const notice = (page: Page, text: string) => page.locator('.fullscreen-notice', { hasText: text })

/** Somebody who has begun to write to a group. */
async function beginToWrite() {
  const chat = await openGroupChat(site)
  const { page } = await site.openAs(chat.owner, chat.path, { baseURL: relay.address })
  const composer = page.locator('.message-composer [contenteditable=true]')
  await composer.click()
  await page.keyboard.type('Half a ')
  /** Both directions work, and what was typed goes on. */
  const isBack = async () => {
    await chat.write(chat.member, 'Are you there?')
    await message(page, 'Are you there?').waitFor()
    await page.keyboard.type('sentence')
    await page.keyboard.press('Enter')
    await message(page, 'Half a sentence').waitFor()
    await page.locator('.message__failure').waitFor({ state: 'detached' })
    expect(await message(page, 'Half a sentence').count()).toBe(1)
  }
  return { ...chat, page, isBack }
}

test('a connection that dies without a word is noticed once somebody writes', async () => {
  const { page, isBack, write, member } = await beginToWrite()
  relay.silence()
  await page.keyboard.type('word')
  await page.keyboard.press('Enter')
  await write(member, 'Can you hear me?')
  await message(page, 'Can you hear me?').waitFor({ timeout: 15_000 })
  // What went into the void is told, and not lost.
  await page.getByRole('button', { name: 'Try Again' }).click()
  await page.locator('.message__failure').waitFor({ state: 'detached' })
  expect(await message(page, 'Half a word').count()).toBe(1)
  await page.locator('.message-composer [contenteditable=true]').click()
  await page.keyboard.type('Half a ')
  await isBack()
}, 40_000)

test('a handshake that hangs keeps nobody from reconnecting', async () => {
  const { page, isBack } = await beginToWrite()
  relay.faults.handshakes = 'hang'
  relay.cut()
  await notice(page, 'Disconnected').waitFor()
  relay.mend()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await notice(page, '').waitFor({ state: 'detached', timeout: 5000 })
  await isBack()
}, 40_000)

test('a session that is not resumed at first can be had again, with all that was typed', async () => {
  const { page, isBack } = await beginToWrite()
  relay.faults.handshakes = 'fail'
  relay.cut()
  await notice(page, 'Disconnected').waitFor()
  relay.mend()
  relay.faults.swallow.toServer = 1
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await notice(page, 'reconnecting').waitFor()
  await notice(page, 'Disconnected').waitFor()
  await page.getByRole('button', { name: 'Reconnect' }).click()
  await notice(page, '').waitFor({ state: 'detached' })
  await isBack()
}, 40_000)

test('on a slow line a short cut takes nothing from whoever writes', async () => {
  const { page, isBack } = await beginToWrite()
  relay.faults.delay = { toServer: 700, toPage: 700 }
  relay.cut()
  await page.locator('.client-disconnection__interim').waitFor()
  await page.locator('.client-disconnection__interim').waitFor({ state: 'detached' })
  expect(await notice(page, '').count()).toBe(0)
  await isBack()
}, 40_000)

test('who waits long enough gets in on the slowest line', async () => {
  relay.faults.delay.toPage = 7000
  const { page } = await site.openAs('Ada', '/friends', { baseURL: relay.address })
  await notice(page, 'Something went wrong').waitFor()
  await notice(page, '').waitFor({ state: 'detached' })
  await page.locator('.app-wrapper').waitFor()
}, 40_000)

test('a first handshake that hangs keeps nobody out', async () => {
  relay.faults.handshakes = 'hang'
  const { page } = await site.openAs('Bo', '/friends', { baseURL: relay.address })
  relay.mend()
  await page.locator('.app-wrapper').waitFor()
  await notice(page, '').waitFor({ state: 'detached' })
}, 40_000)
