import '#ui/styles/index.css'
import axe, { type RunOptions } from 'axe-core'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { EXTREME_ACCENTS } from '#ui/kit/accent/extremeAccents.ts'
import { AppearanceMode } from '#ui/kit/base/localSettings.ts'
import { useThemeStore } from '#ui/kit/base/theme.ts'
import { mount } from '#ui/testing.ts'
import { seriousViolations } from './accessibility.ts'
import Showcase from './Showcase.vue'

/** Disables animations, since the check can't measure the contrast of changing colors, nor outside the viewport. */
beforeEach(() => {
  const still = document.createElement('style')
  still.textContent = '* { transition: none !important; animation: none !important }'
  document.head.append(still)
  onTestFinished(() => still.remove())
})

/** In milliseconds. The checks of nine accent colors take long on a busy machine. */
const TIMEOUT = 90_000

async function show(mode: 'LightMode' | 'DarkMode', only?: string[]) {
  const { root } = await mount(Showcase, { only })
  useThemeStore().setAppearanceMode(AppearanceMode[mode])

  async function findViolations(options: RunOptions = {}) {
    // Skip text colors that a user has chosen.
    const context = { include: root, exclude: '[data-chosen-color]' }
    return seriousViolations((await axe.run(context, { resultTypes: ['violations'], ...options })).violations)
  }
  /** Runs all checks with the current accent color, and only the contrast check with the others. */
  async function expectNoViolations(what: string) {
    expect.soft(await findViolations(), what).toEqual([])
    const violations: Record<string, unknown> = {}
    for (const accent of EXTREME_ACCENTS) {
      root.querySelector<HTMLElement>(`.accent[aria-label="${accent}"]`)!.click()
      const found = await findViolations({ runOnly: 'color-contrast' })
      if (found.length) violations[accent] = found
    }
    expect.soft(violations, what).toEqual({})
  }
  return { root, expectNoViolations }
}

test.each(['LightMode', 'DarkMode'] as const)(
  'all components are accessible in %s',
  async mode => {
    await page.viewport(1280, 24_000)
    const { expectNoViolations } = await show(mode)
    document.documentElement.scrollTop = 0
    await expectNoViolations('all')
  },
  TIMEOUT,
)

test.each(['LightMode', 'DarkMode'] as const)(
  'menus, dialogs and other overlays are accessible in %s',
  async mode => {
    await page.viewport(1280, 2000)
    const { root, expectNoViolations } = await show(mode, ['forms', 'menus', 'overlay', 'prompts', 'surfaces'])
    const surfaces = () => root.querySelectorAll('[data-dismissable-layer]').length
    const OPENERS = ['Secondary click', 'Press', 'Small', 'Popover', 'Section drawer', 'top', 'Dialog', 'Delete Role']
    for (const opener of OPENERS) {
      const role = opener === 'Small' ? 'combobox' : 'button'
      const button = opener === 'Secondary click' ? 'right' : 'left'
      await userEvent.click(page.getByRole(role, { name: opener, exact: true }), { button })
      await expect.poll(surfaces).toBe(1)
      await expectNoViolations(opener)
      await userEvent.tab()
      expect.soft(document.activeElement!.closest('[aria-hidden="true"]'), opener).toBeNull()
      await userEvent.keyboard('{Escape}')
      await expect.poll(surfaces).toBe(0)
    }
  },
  TIMEOUT,
)
