import { type Color, ColorUtil as C } from '../base/colorUtil.ts'

/** CSS custom properties and their colors. */
export type Palette = Record<`--${string}`, string>
/** Color of actions while the accent is the default gray. */
const DEFAULT_ACTION_COLOR = '#0e77c6'
/** Colors of actions on a neutral page. */
const NEUTRAL_ACTIONS: Palette = {
  '--ui-primary': 'var(--off-font-color)',
  '--ui-on-primary': 'var(--background-color)',
  '--ui-mark': 'var(--off-font-color)',
  '--ui-accent-text': 'var(--font-color)',
}
/** Backgrounds of actions outside the frame: the page, floating surfaces, and the page under a pressed button. */
const ACTION_BACKGROUNDS = {
  light: { resting: ['#ffffff'], pressed: '#e7e7e7' },
  dark: { resting: ['#242424', '#303030'], pressed: '#3c3c3c' },
}
/** Accent color from which the frame of a neutral page is derived. */
const NEUTRAL_TINT = '#808080'
const STEPS = 11

/** Lightens or darkens a color until it is readable on the background, in at most `STEPS` steps. */
export function withContrast(color: Color, background: Color) {
  const isLighter = C.getContrast(C.lighten(color, 0.1), background) > C.getContrast(color, background)
  let shade = C.toColorString(color)
  for (let step = 0; step < STEPS && C.hasBadContrast(shade, background); step++)
    shade = isLighter ? C.lighten(shade, 0.05) : C.darken(shade, 0.05)
  return shade
}

const isDefaultAccent = (accent: Color) => C.toRGB(accent) === C.DEFAULT_ACCENT_COLOR_AS_STRING
/** Returns the color of a profile's badges. Replaces the default gray, which would look like an offline badge. */
export const badgeAccent = <T extends Color>(accent?: T | null) =>
  !accent || isDefaultAccent(accent) ? DEFAULT_ACTION_COLOR : accent

interface Surroundings {
  dark: boolean
  mobile: boolean
}

/** Derives all colors from an accent. Without an accent, texts keep the page's text color. */
export function deriveAccent(accent: Color | null, { dark, mobile }: Surroundings) {
  const color = accent ?? C.DEFAULT_ACCENT_COLOR
  const text = C.toRGB(color)
  const safe = C.toSafe(color)
  return {
    accentColorAsString: accent ? text : '',
    accentColorSolid: C.mix(color, 'rgb(0, 0, 0)', mobile ? 0.05 : 0.25),
    safeAccentColor: accent ? safe : 'var(--font-color)',
    accentColorPanel: dark ? C.mix(safe, 'rgb(20, 20, 20)', 0.75) : C.mix(safe, 'rgb(255, 255, 255)', 0.88),
    accentFontColor: accent ? C.getReadableColor(text) : 'var(--font-color)',
    darkenedAccentColor: accent ? C.darken(text, 0.1) : '',
    contentBackground: C.mix(text, dark ? 'rgb(0, 0, 0)' : 'rgb(255, 255, 255)', 0.8),
    actionColor: 'var(--color-safe-accent-color, var(--action-color))',
    actionFontColor: accent ? C.getReadableColor(safe) : 'var(--font-color)',
    safeAccentColorTranslucentDark: C.toRGB(safe, 0.8),
    safeAccentColorTranslucentMed: C.toRGB(safe, 0.5),
    safeAccentColorTranslucentLight: C.toRGB(safe, 0.25),
  }
}

/** Returns the CSS custom properties of a region. In a neutral region, its frame and actions are gray. */
export function accentPalette(
  accent: Color | null,
  { neutral, ...around }: Surroundings & { neutral: boolean },
): Palette {
  const colors = deriveAccent(accent, around)
  const color = accent ?? C.DEFAULT_ACCENT_COLOR
  const frame = frameColors(neutral ? deriveAccent(NEUTRAL_TINT, around) : colors)
  return {
    '--accent-color-solid': colors.accentColorSolid,
    '--accent-color': neutral ? 'var(--off-background-color)' : colors.accentColorAsString,
    '--accent-color-panel': colors.accentColorPanel,
    '--accent-font-color': neutral ? 'var(--font-color)' : colors.accentFontColor,
    '--accent-background-font-color': withContrast(C.toRGB(color), colors.contentBackground),
    '--accent-action-color': colors.actionColor,
    '--accent-action-color-translucent-dark': colors.safeAccentColorTranslucentDark,
    '--accent-action-color-translucent-med': colors.safeAccentColorTranslucentMed,
    '--accent-action-color-translucent-light': colors.safeAccentColorTranslucentLight,
    '--accent-action-font-color': colors.actionFontColor,
    '--content-background': colors.contentBackground,
    '--color-safe-accent-color': colors.safeAccentColor,
    '--darkened-accent-color': neutral ? 'var(--off-background-color)' : colors.darkenedAccentColor,
    ...frame,
    ...(neutral ? NEUTRAL_ACTIONS : actionColors(color, around.dark, frame)),
  }
}

/** Returns the background colors of the frame and its panels, and their border color. */
const frameColors = (colors: ReturnType<typeof deriveAccent>): Palette => ({
  '--ui-frame': colors.contentBackground,
  '--ui-panel': colors.accentColorPanel,
  '--ui-edge': colors.safeAccentColor,
})

/**
 * Returns the nearest shade of a color that has enough contrast with all of the other colors. The standard 'aa' is for
 * text, 'readable' for lines.
 */
export function withContrastToAll(color: Color, others: string[], standard: 'readable' | 'aa' = 'aa') {
  const shift = C.readableColorIsBlack(others[0]!) ? C.darken : C.lighten
  let shade = C.toRGB(color)
  for (let step = 0; step < 50 && others.some(other => C.hasBadContrast(shade, other, standard)); step++)
    shade = shift(shade, 0.02)
  return shade
}

function actionColors(accent: Color, dark: boolean, { '--ui-frame': frame, '--ui-panel': panel }: Palette): Palette {
  const fill = isDefaultAccent(accent) ? DEFAULT_ACTION_COLOR : C.toSafe(accent)
  const onPrimary = C.getReadableColor(fill)
  const primary = withContrastToAll(fill, [onPrimary])
  const { resting, pressed } = ACTION_BACKGROUNDS[dark ? 'dark' : 'light']
  return {
    '--ui-primary': primary,
    '--ui-on-primary': onPrimary,
    '--ui-accent-text': withContrastToAll(isDefaultAccent(accent) ? DEFAULT_ACTION_COLOR : accent, [
      ...resting,
      pressed,
      panel!,
    ]),
    '--ui-mark': withContrastToAll(primary, [...resting, panel!, frame!], 'readable'),
  }
}
