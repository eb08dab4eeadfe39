import fc from 'fast-check'
import { expect, test, vi } from 'vitest'
import { useSite } from './browser.ts'
import { type FaultyProxy, startFaultyProxy } from './faultyProxy.ts'
import { composerOf, focusComposer, openGroupChat } from './groupChat.ts'

const site = useSite()

/** Simulated faults of a connection. */
const faults = {
  disconnection: (proxy: FaultyProxy) => proxy.disconnect(),
  'no delivery': (proxy: FaultyProxy) => proxy.stopDelivery(),
  'lost responses': (proxy: FaultyProxy) => proxy.stopDelivery(['toPage']),
  'lost requests': (proxy: FaultyProxy) => proxy.stopDelivery(['toServer']),
  // A working connection loses no frames. So after the last ones are lost, the connection is cut.
  'the last frames'(proxy: FaultyProxy) {
    proxy.faults.dropNext = { toServer: 1, toPage: 2 }
    setTimeout(() => {
      proxy.faults.dropNext = { toServer: 0, toPage: 0 }
      proxy.disconnect()
    }, 300)
  },
  'a slow connection': (proxy: FaultyProxy) => void (proxy.faults.delay = { toServer: 180, toPage: 180 }),
  'hanging handshakes'(proxy: FaultyProxy) {
    proxy.faults.handshakes = 'hang'
    proxy.disconnect()
  },
  'no server'(proxy: FaultyProxy) {
    proxy.faults.handshakes = 'fail'
    proxy.disconnect()
  },
  'no faults': (proxy: FaultyProxy) => proxy.resetFaults(),
}
const fault = fc.record({
  what: fc.constantFrom(...(Object.keys(faults) as (keyof typeof faults)[])),
  pause: fc.integer({ min: 0, max: 2000 }),
})
const series = fc.sample(fc.array(fault, { minLength: 4, maxLength: 6 }), { seed: 16, numRuns: 20 })

/** Opens the chat of a group with two members. The owner's page is connected through its own proxy. */
async function openChat(width: number) {
  const proxy = await startFaultyProxy(site.server.port)
  const chat = await openGroupChat(site)
  const viewport = { width, height: 900 }
  const { page } = await site.openAs(chat.owner, chat.path, { baseURL: proxy.address, viewport })
  await focusComposer(page)
  return { ...chat, page, proxy }
}

/** Sends messages from both members during each series of faults, and expects each of them exactly once. */
async function testFaultSeries(
  { page, proxy, groupId, write, member }: Awaited<ReturnType<typeof openChat>>,
  given: typeof series,
) {
  const composer = composerOf(page)
  const reconnect = page.getByRole('button', { name: 'Reconnect' })
  const notice = page.locator('.fullscreen-notice')
  const wordsIn = (text: string) => (text.match(/(Word|Reply)\d{3}/g) ?? []).sort()
  let count = 100

  for (const steps of given) {
    const first = count
    const written: string[] = []
    /** Types a text, and expects it later only if it reached the composer: a notice may block the keyboard. */
    const type = async (text: string) => {
      if (await notice.isVisible()) return
      if (!(await composer.isVisible())) await focusComposer(page).catch(() => {})
      await composer.focus()
      await page.keyboard.insertText(text)
      if ((await composer.innerText()).includes(text)) written.push(text)
      else await notice.waitFor()
    }
    for (const { what, pause } of steps) {
      faults[what](proxy)
      await type(`Word${++count}`)
      await page.keyboard.press('Enter')
      await write(member, `Reply${count}`)
      written.push(`Reply${count}`)
      await page.waitForTimeout(pause)
    }
    await type(`Word${++count}`)
    proxy.resetFaults()

    const isOfThisSeries = (word: string) => Number(word.slice(-3)) > first
    const stored = () => {
      const { value } = groupId
      const messages = site.server.data.messages.values({ start: [value], end: [value + 1] })
      return wordsIn(JSON.stringify(messages.map(({ element }) => element))).filter(isOfThisSeries)
    }
    const shown = async () => wordsIn((await page.locator('.message').allInnerTexts()).join(' ')).filter(isOfThisSeries)
    const expectAllMessages = async () => {
      if (await reconnect.isVisible()) await reconnect.click()
      expect(await page.locator('.client-disconnection__interim, .fullscreen-notice').count()).toBe(0)
      if (wordsIn(await composer.innerText()).length) {
        await composer.focus()
        await page.keyboard.press('Enter')
      }
      for (const again of await page.getByRole('button', { name: 'Try Again' }).all()) await again.click()
      const faultNames = steps.map(({ what }) => what).join(', ')
      expect(stored(), faultNames).toEqual(written.sort())
      expect(await shown(), faultNames).toEqual(written)
    }
    await vi.waitFor(expectAllMessages, { timeout: 60_000, interval: 500 })
  }
  await page.context().close()
  await proxy.close()
}

test('after any series of connection faults, all messages of both members exist exactly once', async () => {
  const chats = []
  // One after the other, since together they could exceed the time limits for opening a page.
  for (const width of [1400, 420, 1400, 420]) chats.push(await openChat(width))
  await Promise.all(chats.map((chat, at) => testFaultSeries(chat, series.slice(5 * at, 5 * at + 5))))
}, 400_000)
