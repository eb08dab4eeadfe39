import { inVisualOrder } from './direction.ts'
import type { LineOfPieces } from './lineBreaks.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import { isInlineBlock } from './readingOrder.ts'
import type { TextPiece } from './textPieces.ts'
import type { LayoutBox, LayoutNode, LayoutText, TextStyle } from './types.ts'

/** Baseline shifts of superscript and subscript, as multiples of the font size of the text around them. */
const SHIFTS: Record<string, number> = { super: -0.4, sub: 0.26 }
const isShifted = ({ verticalAlign }: TextStyle) => verticalAlign in SHIFTS

export interface LinePlace {
  x: number
  top: number
  /** Width that is added to each space of a justified line, in pixels. */
  extraSpace: number
  /** Whether some of the text is right-to-left. */
  isMixed: boolean
  hasBackgrounds: boolean
}
interface Baseline {
  y: number
  /** Largest font size of the text that isn't shifted; 0 without such text. */
  referenceSize: number
  /** Height of the line, including shifted text that extends beyond it. */
  advance: number
}

/** Returns the baseline of a line, with the text vertically centered. */
function baselineOf(measurer: TextMeasurer, { words, lineHeight }: LineOfPieces, top: number): Baseline {
  let ascent = 0
  let descent = 0
  let referenceSize = 0
  let shifted: TextPiece[] | undefined
  let style: TextStyle | undefined
  for (const word of words) {
    if (!word.text || word.style === style) continue
    style = word.style
    if (isShifted(style)) {
      shifted ??= []
      shifted.push(word)
      continue
    }
    const metrics = measurer.fontMetrics(style)
    ascent = Math.max(ascent, metrics.ascent)
    descent = Math.max(descent, metrics.descent)
    referenceSize = Math.max(referenceSize, style.fontSize)
  }
  if (shifted && !referenceSize) ({ ascent, descent } = measurer.fontMetrics(shifted[0]!.style))
  const y = top + (lineHeight + ascent - descent) / 2
  if (!shifted || !referenceSize) return { y, referenceSize, advance: lineHeight }
  let [highest, lowest] = [top, top + lineHeight]
  for (const word of shifted) {
    const metrics = measurer.fontMetrics(word.style)
    const own = y + SHIFTS[word.style.verticalAlign]! * referenceSize
    highest = Math.min(highest, own - metrics.ascent)
    lowest = Math.max(lowest, own + metrics.descent)
  }
  return { y, referenceSize, advance: lowest - highest }
}

const textNode = (text: string, x: number, y: number, width: number, style: TextStyle): LayoutText => ({
  type: 'text',
  text,
  x: style.direction === 'rtl' ? x + width : x,
  y,
  width,
  style,
})

/** Returns the box that an inline element draws behind its text. */
function backgroundBox(
  measurer: TextMeasurer,
  style: TextStyle,
  x: number,
  width: number,
  top: number,
  baseline: number,
): LayoutBox {
  const { ascent, descent } = measurer.fontMetrics(style)
  const above = style.paddingTop + style.borderTopWidth
  return {
    type: 'box',
    style,
    x,
    y: style.display === 'inline-block' ? top + style.marginTop : baseline - ascent - above,
    width,
    height: ascent + descent + above + style.paddingBottom + style.borderBottomWidth,
    tagName: 'span',
    children: [],
  }
}

const leftEdgeOf = (style: TextStyle) => style.marginLeft + style.borderLeftWidth + style.paddingLeft
const widthIn = ({ extraSpace }: LinePlace, { width, isSpace }: TextPiece) => (isSpace ? width + extraSpace : width)

function placeBackgrounds(
  measurer: TextMeasurer,
  words: readonly TextPiece[],
  place: LinePlace,
  baseline: number,
  nodes: LayoutNode[],
) {
  const { x, top } = place
  let pen = x
  let start = x
  let style: TextStyle | undefined
  let hasText = false
  function finish(next?: TextStyle) {
    if (style && hasText) nodes.push(backgroundBox(measurer, style, start, pen - start, top, baseline))
    start = pen
    style = next
    hasText = false
  }
  for (const word of words) {
    if (isInlineBlock(word)) {
      finish()
      const { marginLeft, marginRight } = word.style
      const width = word.width - marginLeft - marginRight
      nodes.push(backgroundBox(measurer, word.style, pen + marginLeft, width, top, baseline))
    } else if (word.boxStyle !== style) finish(word.boxStyle)
    if (word.text && !word.isSpace) hasText = true
    pen += widthIn(place, word)
    if (isInlineBlock(word)) finish()
  }
  finish()
}

/**
 * Adds the texts of a line. Adjacent pieces of one style are joined, except those whose width differs from what the
 * canvas would paint.
 */
function placePieces(
  measurer: TextMeasurer,
  words: readonly TextPiece[],
  place: LinePlace,
  { y, referenceSize }: Baseline,
  nodes: LayoutNode[],
  leftEnds?: ReadonlyMap<TextPiece, number>,
) {
  let pen = place.x
  let last: LayoutText | undefined
  let lastLevel = 0
  for (const word of words) {
    const { text, style, level } = word
    const width = widthIn(place, word)
    const standsAlone = !text || width !== word.width || word.isTab || isInlineBlock(word)
    if (last?.style === style && lastLevel === level && !standsAlone) {
      last.text += text
      last.width += width
    } else if (text) {
      const left = leftEnds?.get(word) ?? pen
      const shift = SHIFTS[style.verticalAlign]
      const baseline = shift ? y + shift * (referenceSize || style.fontSize) : y
      const node = isInlineBlock(word)
        ? textNode(text, left + leftEdgeOf(style), baseline, measurer.measureTextWidth(style, text), style)
        : textNode(text, left, baseline, width, style)
      nodes.push(node)
      last = standsAlone ? undefined : node
      lastLevel = level
    } else last = undefined
    pen += width
  }
}

/** Returns the left position of each piece. */
function leftEndsOf(seen: readonly TextPiece[], place: LinePlace) {
  const ends = new Map<TextPiece, number>()
  let pen = place.x
  for (const word of seen) {
    ends.set(word, pen)
    pen += widthIn(place, word)
  }
  return ends
}

/** Adds the nodes of a line, backgrounds first. Returns the distance to the next line. */
export function placeLine(measurer: TextMeasurer, line: LineOfPieces, place: LinePlace, nodes: LayoutNode[]) {
  const { words, lineHeight } = line
  if (!words.length) return lineHeight
  const baseline = baselineOf(measurer, line, place.top)
  const seen = place.isMixed ? inVisualOrder(words) : words
  if (place.hasBackgrounds) placeBackgrounds(measurer, seen, place, baseline.y, nodes)
  // Use the reading order, in which adjacent pieces of one direction form a continuous text.
  placePieces(measurer, words, place, baseline, nodes, place.isMixed ? leftEndsOf(seen, place) : undefined)
  return baseline.advance
}
