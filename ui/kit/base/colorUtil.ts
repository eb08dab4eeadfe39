import * as color from 'color2k'
import * as P from '#protocol'
import { BLACK, DEFAULT_ACCENT_COLOR, WHITE } from '#client/model/values/color.ts'

/** A CSS color or a protocol color, which has no opacity. */
export type Color = string | P.Rgb.Color
export interface HSL {
  /** In degrees. */
  hue: number
  /** In percent, like `luminosity`. */
  saturation: number
  luminosity: number
}

const isTorvelColor = (value: Color): value is P.Rgb.Color => typeof value !== 'string'
const text = (value: Color) => (isTorvelColor(value) ? toRGB(value) : value)

function parseToRGBA(value: Color) {
  const [red, green, blue, alpha] = color.parseToRgba(text(value))
  return { red, green, blue, alpha }
}
function toColor(value: Color) {
  if (isTorvelColor(value)) return value
  const { red, green, blue } = parseToRGBA(value)
  return new P.Rgb.Color(new P.Rgb.Red(red), new P.Rgb.Green(green), new P.Rgb.Blue(blue))
}
function toRGB(value: Color, alpha = 1) {
  const { red, green, blue } = toColor(value)
  const parts = `${red.value}, ${green.value}, ${blue.value}`
  return alpha === 1 ? `rgb(${parts})` : `rgba(${parts}, ${alpha})`
}
function parseToHSLA(value: Color) {
  const [hue, saturation, lightness, alpha] = color.parseToHsla(text(value))
  return { hue, saturation, lightness, alpha }
}
/** Converts a color to HSL without rounding, which would change the color. */
export function exactHSL(value: Color): HSL {
  const { hue, saturation, lightness } = parseToHSLA(value)
  return { hue, saturation: saturation * 100, luminosity: lightness * 100 }
}
const toColorString = text
const mix = (a: Color, b: Color, weight: number) => color.mix(text(a), text(b), weight)
const readableColorIsBlack = (value: Color) => color.getLuminance(text(value)) > 0.4

/** Color functions. They throw for texts without a fixed color, such as `var()`. */
export const ColorUtil = {
  DEFAULT_ACCENT_COLOR,
  DEFAULT_ACCENT_COLOR_AS_STRING: 'rgb(180, 180, 180)',
  WHITE,
  BLACK,
  DARK_MODE_INPUT: '#1893EF',
  LIGHT_MODE_INPUT: '#0060BC',

  isTorvelColor,
  toColorString,
  adjustHue: (value: Color, degrees: number) => color.adjustHue(text(value), degrees),
  darken: (value: Color, amount: number) => color.darken(text(value), amount),
  lighten: (value: Color, amount: number) => color.lighten(text(value), amount),
  mix,
  transparentize: (value: Color, amount: number) => color.transparentize(text(value), amount),
  getContrast: (a: Color, b: Color) => color.getContrast(text(a), text(b)),
  hasBadContrast: (value: Color, background: Color, standard: 'decorative' | 'readable' | 'aa' | 'aaa' = 'aa') =>
    color.hasBadContrast(text(value), standard, text(background)),
  parseToHSLA,
  parseToRGBA,
  toColor,
  toColorFromHSLObject: ({ hue, saturation, luminosity }: HSL) =>
    toColor(`hsl(${hue}, ${saturation}%, ${luminosity}%)`),
  toHex: (value: Color) => color.toHex(text(value)),
  /** Converts a color to HSL, rounded down to whole numbers. */
  toHSLObject(value: Color): HSL {
    const { hue, saturation, luminosity } = exactHSL(value)
    return { hue: Math.floor(hue), saturation: Math.floor(saturation), luminosity: Math.floor(luminosity) }
  },
  toRGB,
  /** Darkens a color, in most cases enough for white text. */
  toSafe: (value: Color) => mix(value, 'rgb(0, 0, 0)', 0.2),
  readableColorIsBlack,
  getReadableColor: (value: Color) => (readableColorIsBlack(value) ? BLACK : WHITE),
  copyColor: ({ red, green, blue }: P.Rgb.Color) =>
    new P.Rgb.Color(new P.Rgb.Red(red.value), new P.Rgb.Green(green.value), new P.Rgb.Blue(blue.value)),
  ensureAccentColor: (value?: P.Rgb.Color | null) => value ?? DEFAULT_ACCENT_COLOR,
  isSameColor: (a?: Color | null, b?: Color | null) => Boolean(a && b) && toColorString(a!) === toColorString(b!),
}
