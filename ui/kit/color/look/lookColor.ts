import * as P from '#protocol'
import { ColorUtil } from '../../base/colorUtil.ts'

/** The colour as CSS has it. */
export function lookColorToCSS({ red, green, blue, opacity }: P.Look.Color) {
  const parts = `${red.value}, ${green.value}, ${blue.value}`
  return opacity.value === 100 ? `rgb(${parts})` : `rgba(${parts}, ${opacity.value / 100})`
}
export function cssToLookColor(text: string) {
  const { red, green, blue, alpha } = ColorUtil.parseToRGBA(text)
  const { Red, Green, Blue, Opacity } = P.Look
  return new P.Look.Color(new Red(red), new Green(green), new Blue(blue), new Opacity(Math.round(alpha * 100)))
}
export const lookColorsEqual = (a: P.Look.Color, b: P.Look.Color) =>
  (['red', 'green', 'blue', 'opacity'] as const).every(part => a[part].value === b[part].value)
