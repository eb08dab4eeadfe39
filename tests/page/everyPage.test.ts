import { expect, test } from 'vitest'
import { createMemoryHistory } from 'vue-router'
import { createAppRouter } from '#ui/shell/routes/router.ts'
import { findAccessibilityViolations, pathOf, signIn, useSite } from './browser.ts'

const site = useSite({ empty: false })
/** Paths of all routes for signed-in users, with the first group and its first role as parameters. */
const PAGES = createAppRouter(createMemoryHistory())
  .getRoutes()
  .filter(({ meta, redirect }) => meta.requiresAuth && !redirect)
  .map(({ path }) => path.replace(':group', '1').replace(':role', '0'))

test.each([
  ['wide', 'light', { width: 1280, height: 800 }],
  ['narrow', 'dark', { width: 400, height: 800 }],
] as const)(
  'in a %s window with the %s theme, every page opens without overflow, errors or accessibility problems',
  async (_, colorScheme, viewport) => {
    const page = await site.open('/signIn', { viewport, colorScheme, reducedMotion: 'reduce' })
    await signIn(page, 'jonas@mirevo.test', 'mirevo-1')
    await page.waitForSelector('.app-wrapper')
    for (const path of PAGES) {
      await page.goto(path)
      await page.waitForSelector('.app-content__page > *')
      await page.waitForLoadState('networkidle')
      const tooWide = await page.locator('.app-content__page').evaluate(el => el.scrollWidth - el.clientWidth)
      const violations = await findAccessibilityViolations(page)
      expect
        .soft({ path: pathOf(page), tooWide, violations, consoleErrors: page.consoleErrors.splice(0) })
        .toEqual({ path, tooWide: 0, violations: [], consoleErrors: [] })
    }
  },
  300_000,
)

test('the page blocks inline scripts and requests to foreign hosts', async () => {
  const page = await site.open('/signIn')
  const outcome = await page.evaluate(
    async foreign => {
      const script = document.createElement('script')
      script.textContent = 'document.title = "Taken over"'
      document.body.append(script)
      // In the default mode, the request would also fail without the page's content policy.
      const left = await fetch(foreign, { mode: 'no-cors' }).then(
        () => 'left',
        () => 'stayed',
      )
      return [document.title, left]
    },
    site.server.address.replace('127.0.0.1', 'localhost'),
  )
  expect(outcome).toEqual([expect.not.stringContaining('Taken'), 'stayed'])
})
