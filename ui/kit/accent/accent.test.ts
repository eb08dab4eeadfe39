import { defineComponent, h } from 'vue'
import { expect, test } from 'vitest'
import { mount } from '#ui/testing.ts'
import { ColorUtil as C } from '../base/colorUtil.ts'
import { useAccentColor, useThemeColorMeta } from './accent.ts'
import { accentPalette, withContrast } from './derive.ts'
import { EXTREME_ACCENTS } from './extremeAccents.ts'

const around = { dark: false, mobile: false, neutral: false }

test('what components write on their actions can be read, whatever the accent', () => {
  for (const accent of ['#b4b4b4', ...EXTREME_ACCENTS])
    for (const dark of [false, true]) {
      const palette = accentPalette(accent, { ...around, dark })
      const sheet = dark ? '#242424' : '#ffffff'
      expect(C.hasBadContrast(palette['--ui-primary']!, palette['--ui-on-primary']!), accent).toBe(false)
      expect(C.hasBadContrast(palette['--ui-accent-text']!, sheet), accent).toBe(false)
    }
})

test('the default grey leaves actions blue', () => {
  expect(accentPalette(C.DEFAULT_ACCENT_COLOR, around)).toMatchObject({
    '--accent-color': 'rgb(180, 180, 180)',
    '--ui-primary': '#0e77c6',
  })
})

test('a neutral page is drawn in the same greys whatever the accent, which stays known', () => {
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

test('a colour moves in eleven steps at most', () => {
  expect(withContrast('#767676', '#ffffff')).toBe('#767676')
  expect(C.toHex(withContrast('#808080', '#808080'))).not.toBe('#808080')
})

test('a page about nobody in particular is grey, and so is the frame around it', async () => {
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
