import { readFileSync } from 'node:fs'
import { defineComponent, h } from 'vue'
import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import { ColorUtil as C } from '../base/colorUtil.ts'
import { useAccentColor, useThemeColorMeta } from './accent.ts'
import { accentPalette, withContrast } from './derive.ts'
import { EXTREME_ACCENTS } from './extremeAccents.ts'

const around = { dark: false, mobile: false, neutral: false }

const tokens = readFileSync('ui/styles/tokens.css', 'utf8')
/** Returns a theme color from the style sheet, with variables resolved. */
function themeColor(name: string, dark: boolean): string {
  const rules = tokens.split('}').filter(rule => dark || !rule.includes('[data-dark-mode'))
  const value = [...rules.join('}').matchAll(new RegExp(`${name}: ([^;]+);`, 'g'))].at(-1)![1]!
  const other = /^var\((.+)\)$/.exec(value)?.[1]
  return other ? themeColor(other, dark) : value
}

test.each(['#b4b4b4', ...EXTREME_ACCENTS])('keeps actions visible and readable with the accent %s', accent => {
  for (const dark of [false, true]) {
    const palette = accentPalette(accent, { ...around, dark })
    const sheet = themeColor('--background-color', dark)
    const grounds = {
      sheet,
      float: themeColor('--ui-float', dark),
      panel: palette['--ui-panel']!,
      pressed: C.mix(sheet, themeColor('--font-color', dark), 0.11),
      frame: palette['--ui-frame']!,
    }
    const worst = (name: keyof typeof palette, on: (keyof typeof grounds)[]) =>
      Math.min(...on.map(ground => C.getContrast(palette[name]!, grounds[ground])))
    expect(C.getContrast(palette['--ui-on-primary']!, palette['--ui-primary']!)).toBeGreaterThanOrEqual(4.5)
    expect(worst('--ui-accent-text', ['sheet', 'float', 'panel', 'pressed'])).toBeGreaterThanOrEqual(4.5)
    // Used for the focus ring and the border of filled elements.
    expect(worst('--ui-mark', ['sheet', 'float', 'panel', 'frame'])).toBeGreaterThanOrEqual(3)
  }
})

test('uses blue for actions with the default gray accent', () => {
  const palette = accentPalette(C.DEFAULT_ACCENT_COLOR, around)
  expect(palette['--accent-color']).toBe('rgb(180, 180, 180)')
  expect(C.toHex(palette['--ui-primary']!)).toBe(themeColor('--ui-primary', false))
})

test('uses the same grays on a neutral page for every accent, and still exposes the accent', () => {
  const drawn = (accent: string, dark: boolean) =>
    Object.entries(accentPalette(accent, { ...around, dark, neutral: true })).filter(([name]) =>
      name.startsWith('--ui-'),
    )
  for (const dark of [false, true]) expect(drawn('#60a2d6', dark)).toEqual(drawn('#da576e', dark))
  expect(accentPalette('#60a2d6', { ...around, neutral: true })).toMatchObject({
    '--accent-color': 'var(--off-background-color)',
    '--darkened-accent-color': 'var(--off-background-color)',
    '--accent-font-color': 'var(--font-color)',
    '--color-safe-accent-color': C.toSafe('#60a2d6'),
  })
})

test('changes a color by at most eleven steps', () => {
  expect(withContrast('#767676', '#ffffff')).toBe('#767676')
  expect(C.toHex(withContrast('#808080', '#808080'))).not.toBe('#808080')
})

test('uses the default gray on a page without a profile, also for the theme color of the browser', async () => {
  document.head.innerHTML = '<meta name="theme-color">'
  let found = ''
  const Page = defineComponent(() => {
    const { accentColor } = useAccentColor()
    useThemeColorMeta('#ffffff')
    return () => h('p', (found = C.toRGB(accentColor.value!)))
  })
  await mount(Page, {}, { path: '/x', routes: [{ path: '/:profile', component: Page }] })
  expect(found).toBe(C.DEFAULT_ACCENT_COLOR_AS_STRING)
  expect(C.toHex(document.querySelector('meta')!.content)).toBe('#cccccc')
})
