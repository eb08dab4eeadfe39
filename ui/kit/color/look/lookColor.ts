import * as P from '#protocol'
import { ColorUtil } from '../../base/colorUtil.ts'

/** CSS texts of colors, which are immutable. A canvas also parses the same string faster than an equal one. */
const texts = new WeakMap<P.Look.Color, string>()

/** Returns a color as CSS. */
export function lookColorToCSS(color: P.Look.Color) {
  let text = texts.get(color)
  if (text === undefined) {
    const { red, green, blue, opacity } = color
    const parts = `${red.value}, ${green.value}, ${blue.value}`
    text = opacity.value === 100 ? `rgb(${parts})` : `rgba(${parts}, ${opacity.value / 100})`
    texts.set(color, text)
  }
  return text
}
export function cssToLookColor(text: string) {
  const { red, green, blue, alpha } = ColorUtil.parseToRGBA(text)
  const { Red, Green, Blue, Opacity } = P.Look
  return new P.Look.Color(new Red(red), new Green(green), new Blue(blue), new Opacity(Math.round(alpha * 100)))
}
export const lookColorsEqual = (a: P.Look.Color, b: P.Look.Color) =>
  (['red', 'green', 'blue', 'opacity'] as const).every(part => a[part].value === b[part].value)
