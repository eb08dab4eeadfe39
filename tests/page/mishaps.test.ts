import fc from 'fast-check'
import { expect, test, vi } from 'vitest'
import { useSite } from './browser.ts'
import { composerOf, openGroupChat, startWriting } from './groupChat.ts'
import { type Relay, startRelay } from './relay.ts'

const site = useSite()

/** Simulated faults of a connection. */
const mishaps = {
  cut: (at: Relay) => at.cut(),
  silence: (at: Relay) => at.silence(),
  'lost answers': (at: Relay) => at.silence(['toPage']),
  'lost requests': (at: Relay) => at.silence(['toServer']),
  // A working connection loses no frames. So after the last ones are lost, the connection is cut.
  'the last frames'(at: Relay) {
    at.faults.swallow = { toServer: 1, toPage: 2 }
    setTimeout(() => {
      at.faults.swallow = { toServer: 0, toPage: 0 }
      at.cut()
    }, 300)
  },
  'a slow line': (at: Relay) => void (at.faults.delay = { toServer: 180, toPage: 180 }),
  'hanging handshakes'(at: Relay) {
    at.faults.handshakes = 'hang'
    at.cut()
  },
  'no server'(at: Relay) {
    at.faults.handshakes = 'fail'
    at.cut()
  },
  'better times': (at: Relay) => at.mend(),
}
const mishap = fc.record({
  what: fc.constantFrom(...(Object.keys(mishaps) as (keyof typeof mishaps)[])),
  pause: fc.integer({ min: 0, max: 2000 }),
})
const series = fc.sample(fc.array(mishap, { minLength: 4, maxLength: 6 }), { seed: 16, numRuns: 20 })

/** Opens the chat of a group with two members. The owner's page is connected through its own relay. */
async function openChat(width: number) {
  const relay = await startRelay(site.server.port)
  const chat = await openGroupChat(site)
  const viewport = { width, height: 900 }
  const { page } = await site.openAs(chat.owner, chat.path, { baseURL: relay.address, viewport })
  await startWriting(page)
  return { ...chat, page, relay }
}

/** Sends messages from both members during each series of faults, and expects each of them exactly once. */
async function surviveAll(
  { page, relay, groupId, write, member }: Awaited<ReturnType<typeof openChat>>,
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
      if (!(await composer.isVisible())) await startWriting(page).catch(() => {})
      await composer.focus()
      await page.keyboard.insertText(text)
      if ((await composer.innerText()).includes(text)) written.push(text)
      else await notice.waitFor()
    }
    for (const { what, pause } of steps) {
      mishaps[what](relay)
      await type(`Word${++count}`)
      await page.keyboard.press('Enter')
      await write(member, `Reply${count}`)
      written.push(`Reply${count}`)
      await page.waitForTimeout(pause)
    }
    await type(`Word${++count}`)
    relay.mend()

    const isOfThisSeries = (word: string) => Number(word.slice(-3)) > first
    const stored = () => {
      const { value } = groupId
      const messages = site.server.data.messages.values({ start: [value], end: [value + 1] })
      return wordsIn(JSON.stringify(messages.map(({ element }) => element))).filter(isOfThisSeries)
    }
    const shown = async () => wordsIn((await page.locator('.message').allInnerTexts()).join(' ')).filter(isOfThisSeries)
    const isOver = async () => {
      if (await reconnect.isVisible()) await reconnect.click()
      expect(await page.locator('.client-disconnection__interim, .fullscreen-notice').count()).toBe(0)
      if (wordsIn(await composer.innerText()).length) {
        await composer.focus()
        await page.keyboard.press('Enter')
      }
      for (const again of await page.getByRole('button', { name: 'Try Again' }).all()) await again.click()
      const story = steps.map(({ what }) => what).join(', ')
      expect(stored(), story).toEqual(written.sort())
      expect(await shown(), story).toEqual(written)
    }
    await vi.waitFor(isOver, { timeout: 60_000, interval: 500 })
  }
  await page.context().close()
  await relay.close()
}

test('after any series of connection faults, all messages of both members exist exactly once', async () => {
  const chats = []
  // One after the other, since together they could exceed the time limits for opening a page.
  for (const width of [1400, 420, 1400, 420]) chats.push(await openChat(width))
  await Promise.all(chats.map((chat, at) => surviveAll(chat, series.slice(5 * at, 5 * at + 5))))
}, 400_000)
