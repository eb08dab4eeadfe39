import { expect, test } from 'vitest'
import { findBarriers, pathOf, signIn, useSite } from './browser.ts'

const site = useSite({ empty: false })
/** Kept by accounts and by groups alike. */
const SHARED = ['/drive', '/library', '/marketplace/experiences', '/notifications', '/notifications/preferences']
const ACCOUNT = [
  ...['/events', '/find', '/friends', '/friends/request', '/friends/inbound', '/friends/outbound', '/groups'],
  ...['/me/settings', '/settings', '/settings/devices', '/changelog', '/scratch'],
]
const MEMBERS = ['', '/roles', '/roles/0', '/roles/create', '/invites/create'].map(page => `/members${page}`)
const PAGES = [...ACCOUNT, ...SHARED, ...['/chat', ...MEMBERS, ...SHARED].map(page => `/groups/1${page}`)]

test.each([
  ['wide', 'light', { width: 1280, height: 800 }],
  ['narrow', 'dark', { width: 400, height: 800 }],
] as const)(
  'every page of a %s, %s window opens whole and for everybody',
  async (_, colorScheme, viewport) => {
    const page = await site.open('/signIn', { viewport, colorScheme, reducedMotion: 'reduce' })
    await signIn(page, 'jonas@mirevo.test', 'mirevo-1')
    await page.waitForSelector('.app-wrapper')
    for (const path of PAGES) {
      await page.goto(path)
      await page.waitForSelector('.app-content__page > *')
      await page.waitForLoadState('networkidle')
      const tooWide = await page.locator('.app-content__page').evaluate(el => el.scrollWidth - el.clientWidth)
      const barriers = await findBarriers(page)
      expect
        .soft({ path: pathOf(page), tooWide, barriers, problems: page.problems.splice(0) })
        .toEqual({ path, tooWide: 0, barriers: [], problems: [] })
    }
  },
  300_000,
)

test('no script but the page’s own runs, and nothing leaves for a foreign host', async () => {
  const page = await site.open('/signIn')
  const outcome = await page.evaluate(
    async foreign => {
      const script = document.createElement('script')
      script.textContent = 'document.title = "Taken over"'
      document.body.append(script)
      const left = await fetch(foreign).then(
        () => 'left',
        () => 'stayed',
      )
      return [document.title, left]
    },
    site.server.address.replace('127.0.0.1', 'localhost'),
  )
  expect(outcome).toEqual([expect.not.stringContaining('Taken'), 'stayed'])
})
