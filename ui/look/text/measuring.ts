import { measureLineHeight } from './lineHeightProbe.ts'
import type { Accuracy, DebugCallback, TextStyle } from './types.ts'

/** What measuring needs of a canvas. */
export type MeasuringContext = Pick<CanvasRenderingContext2D, 'font' | 'fontKerning' | 'letterSpacing' | 'measureText'>
interface FontMetrics {
  ascent: number
  descent: number
}
/** A font as a style uses it, with what was measured in it. */
interface Font {
  text: string
  kerning: CanvasFontKerning
  letterSpacing: string
  widths: Map<string, number>
  metrics?: FontMetrics
  lineHeights: Map<string, number>
  kernsBlanks?: boolean
}

/** Only blanks can move closer to anything in it. */
const LETTERS_BETWEEN_BLANKS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.,'.split('').join(' ')
const KEPT_WIDTHS = 10_000
const KEPT_FONTS = 200

export function fontString({ fontStyle, fontWeight, fontSize, fontFamily }: TextStyle) {
  const slant = fontStyle === 'normal' ? '' : `${fontStyle} `
  const weight = fontWeight === 400 ? '' : `${fontWeight} `
  return `${slant}${weight}${fontSize}px ${fontFamily}`
}
export const kerningOf = ({ fontKerning }: TextStyle) => (fontKerning === 'none' ? 'none' : 'normal')
export const letterSpacingOf = ({ letterSpacing }: TextStyle) => `${Math.max(letterSpacing, 0)}px`

/** Of the font that is set. */
export function measureFont(context: Pick<CanvasRenderingContext2D, 'measureText'>): FontMetrics {
  const letter = context.measureText('M')
  return {
    ascent: letter.fontBoundingBoxAscent ?? letter.actualBoundingBoxAscent,
    descent: letter.fontBoundingBoxDescent ?? letter.actualBoundingBoxDescent,
  }
}

/** Measures texts, each thing once. What it knows holds until a font is loaded. */
export class Measuring {
  private readonly fonts = new Map<string, Font>()
  private readonly fontsOfStyles = new WeakMap<TextStyle, Font>()
  private fontInUse?: Font
  private lastStyle?: TextStyle
  private lastFont?: Font

  constructor(
    private readonly context: MeasuringContext,
    private readonly accuracy: Accuracy = 'performance',
    readonly debug?: DebugCallback,
  ) {}

  measureTextWidth(style: TextStyle, text: string) {
    const font = this.fontOf(style)
    let width = font.widths.get(text)
    if (width === undefined) {
      if (font.widths.size >= KEPT_WIDTHS) font.widths.clear()
      this.use(font)
      width = this.context.measureText(text).width
      font.widths.set(text, width)
    }
    return width
  }
  /** How much wider a word makes a text in which it stands between others: letters may move closer together. */
  measureBetween(style: TextStyle, before: string, word: string, behind: string) {
    if (!(before.trim() || behind.trim() || this.kernsBlanks(style))) return this.measureTextWidth(style, word)
    const widthOf = (text: string) => (text ? this.measureTextWidth(style, text) : 0)
    return widthOf(before + word + behind) - widthOf(before) - widthOf(behind)
  }
  fontMetrics(style: TextStyle) {
    const font = this.fontOf(style)
    if (!font.metrics) {
      this.use(font)
      font.metrics = measureFont(this.context)
    }
    return font.metrics
  }
  /** The page may make the lines of a list higher, which only the balanced way asks. */
  lineHeightOf(style: TextStyle, isBulletItem = false) {
    if (this.accuracy === 'balanced') return this.probedLineHeight(style, isBulletItem)
    if (style.lineHeight > 0) return style.lineHeight
    const { ascent, descent } = this.fontMetrics(style)
    return ascent + descent
  }
  /** How far below the top of a line its baseline is, with the letters in the middle. */
  baselineOffset(style: TextStyle, lineHeight: number) {
    const { ascent, descent } = this.fontMetrics(style)
    return (lineHeight + ascent - descent) / 2
  }

  /** Few fonts do. In all others a word is as wide everywhere. */
  private kernsBlanks(style: TextStyle) {
    const font = this.fontOf(style)
    if (font.kernsBlanks === undefined) {
      this.use(font)
      const { width } = this.context.measureText(LETTERS_BETWEEN_BLANKS)
      this.context.fontKerning = 'none'
      font.kernsBlanks = this.context.measureText(LETTERS_BETWEEN_BLANKS).width !== width
      this.context.fontKerning = font.kerning
    }
    return font.kernsBlanks
  }
  private probedLineHeight(style: TextStyle, isBulletItem: boolean) {
    const { text, lineHeights } = this.fontOf(style)
    const wanted = style.lineHeight > 0 ? `${style.lineHeight}px` : 'normal'
    const key = `${wanted}|${isBulletItem}`
    let height = lineHeights.get(key)
    if (height === undefined) lineHeights.set(key, (height = measureLineHeight(text, wanted, isBulletItem)))
    return height
  }
  private fontOf(style: TextStyle) {
    if (style !== this.lastStyle || !this.lastFont) {
      this.lastStyle = style
      this.lastFont = this.fontsOfStyles.get(style) ?? this.addFont(style)
    }
    return this.lastFont
  }
  private addFont(style: TextStyle) {
    const text = fontString(style)
    const kerning = kerningOf(style)
    const letterSpacing = letterSpacingOf(style)
    const key = `${text}|${kerning}|${letterSpacing}`
    let font = this.fonts.get(key)
    if (!font) {
      if (this.fonts.size >= KEPT_FONTS) this.fonts.clear()
      font = { text, kerning, letterSpacing, widths: new Map(), lineHeights: new Map() }
      this.fonts.set(key, font)
    }
    this.fontsOfStyles.set(style, font)
    return font
  }
  private use(font: Font) {
    if (this.fontInUse === font) return
    this.fontInUse = font
    this.context.font = font.text
    this.context.fontKerning = font.kerning
    this.context.letterSpacing = font.letterSpacing
  }
}
