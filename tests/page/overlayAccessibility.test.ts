import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { EXTREME_ACCENTS } from '#ui/kit/accent/extremeAccents.ts'
import { findAccessibilityViolations, setAccent, signIn, useSite } from './browser.ts'

const site = useSite({ empty: false })

const SURFACE = '[data-dismissable-layer], .qam-menu'
/** Functions that open the menus and dialogs of a page, keyed by its path and then by a name. */
type Surfaces = Record<string, Record<string, (page: Page) => Promise<void>>>
const press =
  (name: string | RegExp, button: 'left' | 'right' = 'left') =>
  (page: Page) =>
    page.getByRole('button', { name, exact: true }).first().click({ button })
const chooseRole = (page: Page) => page.locator('[role=combobox]:enabled').first().click()
const pressMessage = (page: Page) => page.locator('.message').last().click({ button: 'right' })

async function enlarge(page: Page) {
  await press('Finn Okafor')(page)
  await press('View Profile Picture')(page)
  await page.locator('.light-box-image__image').waitFor()
}

/** Presses Escape until all menus and dialogs are closed. */
const closeAll = (page: Page) =>
  expect
    .poll(async () => {
      await page.keyboard.press('Escape')
      return page.locator(SURFACE).count()
    })
    .toBe(0)

const EVERYWHERE = { accounts: press('Go to More'), 'quick actions': (page: Page) => page.keyboard.press('+') }
const WIDE: Surfaces = {
  '/groups/1/members': {
    ...EVERYWHERE,
    'menu of a group': press(/^Skylark Studio/, 'right'),
    role: chooseRole,
    order: press('Sort by...'),
    confirmation: press('Remove'),
    'own profile': press('Mira Holm'),
    picture: enlarge,
  },
  '/groups/1/chat': { emojis: press(/emoji/i), pictures: press(/gif/i) },
  '/me/settings': { password: press('Change Password') },
}
const NARROW: Surfaces = {
  '/groups/1/members': {
    ...EVERYWHERE,
    role: chooseRole,
    controls: press('View More'),
    sections: press(/^Go to Home/),
  },
  '/groups/1/chat': { 'menu of a message': pressMessage },
}

test.each([
  ['wide', 'light', { viewport: { width: 1280, height: 800 } }, WIDE],
  ['narrow', 'dark', { viewport: { width: 400, height: 800 }, hasTouch: true, isMobile: true }, NARROW],
] as const)(
  'in a %s window with the %s theme, menus, dialogs and accent colors have no accessibility problems',
  async (_, colorScheme, device, surfaces) => {
    const page = await site.open('/signIn', { ...device, colorScheme, reducedMotion: 'reduce' })
    await signIn(page, 'mira@mirevo.test', 'mirevo-1')
    await page.waitForSelector('.app-wrapper')
    for (const [path, openers] of Object.entries(surfaces)) {
      await page.goto(path)
      await page.waitForLoadState('networkidle')
      for (const [name, open] of Object.entries(openers)) {
        await open(page)
        await page.locator(SURFACE).first().waitFor()
        expect.soft(await findAccessibilityViolations(page), `${path}, ${name}`).toEqual([])
        await closeAll(page)
      }
      const violations: Record<string, unknown> = {}
      for (const accent of EXTREME_ACCENTS) {
        await setAccent(page, accent, colorScheme === 'dark')
        const found = await findAccessibilityViolations(page, { runOnly: 'color-contrast' })
        if (found.length) violations[accent] = found
      }
      expect.soft(violations, path).toEqual({})
    }
    expect(page.consoleErrors).toEqual([])
  },
)
