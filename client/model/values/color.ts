import * as P from '#protocol'

export const DEFAULT_ACCENT_COLOR = new P.Rgb.Color(new P.Rgb.Red(180), new P.Rgb.Green(180), new P.Rgb.Blue(180))
/** Text color on light backgrounds. */
export const BLACK = '#242424'
/** Text color on dark backgrounds. */
export const WHITE = '#FFFFFF'

/** Relative luminance, from 0 (black) to 1 (white). */
export function luminance({ red, green, blue }: P.Rgb.Color) {
  const [r, g, b] = [red, green, blue].map(({ value }) => {
    const part = value / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!
}

export class ColorValue {
  color: P.Rgb.Color
  constructor(color: P.Rgb.Color = DEFAULT_ACCENT_COLOR) {
    this.color = color
  }
  getColor() {
    return this.color
  }
  getColorString() {
    return this.asRGB()
  }
  asRGB(opacity = 1) {
    const { red, green, blue } = this.color
    const parts = `${red.value}, ${green.value}, ${blue.value}`
    return opacity === 1 ? `rgb(${parts})` : `rgba(${parts}, ${opacity})`
  }
  readableColorIsBlack() {
    return luminance(this.color) > 0.4
  }
  getReadableColor() {
    return this.readableColorIsBlack() ? BLACK : WHITE
  }
  update(color: P.Rgb.Color) {
    this.color = color
  }
}

/** The color of a profile, a group or an experience. */
export class AccentColor extends ColorValue {
  getAccentColor() {
    return this.color
  }
}
