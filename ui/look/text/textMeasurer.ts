import { measureLineHeight } from './lineHeightProbe.ts'
import type { Accuracy, DebugCallback, TextStyle } from './types.ts'

/** The parts of a canvas context that measuring needs. */
export type MeasuringContext = Pick<CanvasRenderingContext2D, 'font' | 'fontKerning' | 'letterSpacing' | 'measureText'>
interface FontMetrics {
  ascent: number
  descent: number
}
/** The font settings of a style, with cached measurements. */
interface Font {
  text: string
  kerning: CanvasFontKerning
  letterSpacing: string
  widths: Map<string, number>
  metrics?: FontMetrics
  lineHeights: Map<string, number>
  kernsBlanks?: boolean
}

/** Separates all letters by spaces, so that any kerning in this text involves a space. */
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

/** Returns the metrics of the context's current font. */
export function measureFont(context: Pick<CanvasRenderingContext2D, 'measureText'>): FontMetrics {
  const letter = context.measureText('M')
  return {
    ascent: letter.fontBoundingBoxAscent ?? letter.actualBoundingBoxAscent,
    descent: letter.fontBoundingBoxDescent ?? letter.actualBoundingBoxDescent,
  }
}

/** Measures texts and caches the results, which are valid until a font is loaded. */
export class TextMeasurer {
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
  /** Returns the width that a word adds to the text around it. Kerning can make that less than the word's own width. */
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
  /**
   * Returns the line height in pixels. Browsers may give list items higher lines, which only the accuracy "balanced"
   * measures.
   */
  lineHeightOf(style: TextStyle, isBulletItem = false) {
    if (this.accuracy === 'balanced') return this.probedLineHeight(style, isBulletItem)
    if (style.lineHeight > 0) return style.lineHeight
    const { ascent, descent } = this.fontMetrics(style)
    return ascent + descent
  }
  /** Returns the distance between the top of a line and its baseline, with the text vertically centered. */
  baselineOffset(style: TextStyle, lineHeight: number) {
    const { ascent, descent } = this.fontMetrics(style)
    return (lineHeight + ascent - descent) / 2
  }

  /** Whether the font kerns spaces. Few fonts do. In all others, a word between spaces always has the same width. */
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
