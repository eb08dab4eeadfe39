import { hasBoxDecoration } from './decorations.ts'
import { sameRunStyle } from './inlineNodes.ts'
import type { LineOfPieces } from './lineBreaks.ts'
import type { Measuring } from './measuring.ts'
import { hasRightToLeftLetter } from './scripts.ts'
import type { TextPiece } from './textPieces.ts'
import type { LayoutBox, LayoutNode, LayoutText, TextStyle } from './types.ts'

/** How far from the baseline raised and lowered text stands, by the size of the text beside it. */
const SHIFTS: Record<string, number> = { super: -0.4, sub: 0.26 }
const isShifted = ({ verticalAlign }: TextStyle) => verticalAlign in SHIFTS

export interface LinePlace {
  x: number
  top: number
  /** What each blank gets for the line to be full. */
  extraSpace: number
  /** "mixed" has letters of both directions. */
  order: 'leftToRight' | 'rightToLeft' | 'mixed'
  hasBackgrounds: boolean
}
interface Baseline {
  y: number
  /** The size of the text that isn't shifted; 0 without any. */
  referenceSize: number
  /** How much the line takes with what sticks out of it. */
  advance: number
}

/** The letters stand in the middle of the line. */
function baselineOf(measuring: Measuring, { words, lineHeight }: LineOfPieces, top: number): Baseline {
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
    const metrics = measuring.fontMetrics(style)
    ascent = Math.max(ascent, metrics.ascent)
    descent = Math.max(descent, metrics.descent)
    referenceSize = Math.max(referenceSize, style.fontSize)
  }
  if (shifted && !referenceSize) ({ ascent, descent } = measuring.fontMetrics(shifted[0]!.style))
  const y = top + (lineHeight + ascent - descent) / 2
  if (!shifted || !referenceSize) return { y, referenceSize, advance: lineHeight }
  let [highest, lowest] = [top, top + lineHeight]
  for (const word of shifted) {
    const metrics = measuring.fontMetrics(word.style)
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

/** What an inline element draws behind its text. */
function backgroundBox(
  measuring: Measuring,
  style: TextStyle,
  x: number,
  width: number,
  top: number,
  baseline: number,
): LayoutBox {
  const { ascent, descent } = measuring.fontMetrics(style)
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
const isInlineBlock = ({ text, boxOpen, boxClose }: TextPiece) => !!(text && boxOpen && boxClose)

function placeBackgrounds(
  measuring: Measuring,
  { words }: LineOfPieces,
  { x, top, extraSpace }: LinePlace,
  baseline: number,
  nodes: LayoutNode[],
) {
  let pen = x
  let start = x
  let style: TextStyle | undefined
  let hasText = false
  function finish(next?: TextStyle) {
    if (style && hasText) nodes.push(backgroundBox(measuring, style, start, pen - start, top, baseline))
    start = pen
    style = next
    hasText = false
  }
  for (const word of words) {
    if (isInlineBlock(word)) {
      finish()
      const { marginLeft, marginRight } = word.style
      const width = word.width - marginLeft - marginRight
      nodes.push(backgroundBox(measuring, word.style, pen + marginLeft, width, top, baseline))
    } else if (word.boxStyle !== style) finish(word.boxStyle)
    if (word.text && !word.isSpace) hasText = true
    pen += word.width + (word.isSpace ? extraSpace : 0)
    if (isInlineBlock(word)) finish()
  }
  finish()
}

/** Neighbours of one style are one text, but for what isn't as wide as the canvas would paint it. */
function placePieces(
  measuring: Measuring,
  { words }: LineOfPieces,
  { x, extraSpace }: LinePlace,
  { y, referenceSize }: Baseline,
  nodes: LayoutNode[],
) {
  let pen = x
  let last: LayoutText | undefined
  for (const word of words) {
    const { text, style } = word
    const isWide = word.isSpace && extraSpace > 0
    const width = isWide ? word.width + extraSpace : word.width
    const standsAlone = !text || isWide || word.isTab || isInlineBlock(word) || style.direction === 'rtl'
    if (last?.style === style && !standsAlone) {
      last.text += text
      last.width += width
    } else if (text) {
      const shift = SHIFTS[style.verticalAlign]
      const baseline = shift ? y + shift * (referenceSize || style.fontSize) : y
      const node = isInlineBlock(word)
        ? textNode(text, pen + leftEdgeOf(style), baseline, measuring.measureTextWidth(style, text), style)
        : textNode(text, pen, baseline, width, style)
      nodes.push(node)
      last = standsAlone ? undefined : node
    } else last = undefined
    pen += width
  }
}

/** Letters of both directions in one style: the canvas puts them in order. */
function mixedText({ words }: LineOfPieces) {
  const first = words.find(({ text }) => text)
  if (!first) return null
  const text = words.map(word => word.text).join('')
  const isWhole =
    hasRightToLeftLetter(text) &&
    words.every(
      ({ text: own, style, boxOpen, boxClose }) =>
        !boxOpen && !boxClose && !isShifted(style) && (!own || sameRunStyle(style, first.style)),
    )
  return isWhole ? { text, style: first.style } : null
}

/** From the right end, in the order in which they are read. */
function placeRightToLeft(
  measuring: Measuring,
  { words, totalWidth }: LineOfPieces,
  { x, top }: LinePlace,
  baseline: number,
  nodes: LayoutNode[],
) {
  const segments: { text: string; gap: number; style: TextStyle; boxStyle?: TextStyle }[] = []
  let gap = 0
  let last: (typeof segments)[0] | undefined
  for (const { text, width, style, boxStyle } of words) {
    if (!text) {
      gap += width
      last = undefined
    } else if (last && last.boxStyle === boxStyle && sameRunStyle(last.style, style)) last.text += text
    else {
      segments.push((last = { text, gap, style, boxStyle }))
      gap = 0
    }
  }
  const texts: LayoutText[] = []
  let pen = x + totalWidth
  for (const { text, gap: before, style, boxStyle: box } of segments) {
    const width = measuring.measureTextWidth(style, text)
    pen -= before + width
    if (box && hasBoxDecoration(box)) {
      const left = box.paddingLeft + box.borderLeftWidth
      const right = box.paddingRight + box.borderRightWidth
      nodes.push(backgroundBox(measuring, box, pen - left, left + width + right, top, baseline))
    }
    texts.push(textNode(text, pen, baseline, width, style.direction === 'rtl' ? style : { ...style, direction: 'rtl' }))
  }
  nodes.push(...texts)
}

/** Adds what the line shows, backgrounds first. Gives how far below it the next one begins. */
export function placeLine(measuring: Measuring, line: LineOfPieces, place: LinePlace, nodes: LayoutNode[]) {
  if (!line.words.length) return line.lineHeight
  const baseline = baselineOf(measuring, line, place.top)
  if (place.order === 'rightToLeft') {
    placeRightToLeft(measuring, line, place, baseline.y, nodes)
    return line.lineHeight
  }
  if (place.hasBackgrounds) placeBackgrounds(measuring, line, place, baseline.y, nodes)
  const mixed = place.order === 'mixed' && mixedText(line)
  if (mixed) {
    const width = measuring.measureTextWidth(mixed.style, mixed.text)
    nodes.push(textNode(mixed.text, place.x, baseline.y, width, mixed.style))
  } else placePieces(measuring, line, place, baseline, nodes)
  return baseline.advance
}
