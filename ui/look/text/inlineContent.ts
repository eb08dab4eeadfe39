import { flattenInlineRuns } from './inlineRuns.ts'
import { breakLines, hasSameLinesAt, type LineLimits } from './lineBreaks.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import { type LinePlace, placeLine } from './placedLine.ts'
import { splitLinesByDirection } from './readingOrder.ts'
import { hasRightToLeftLetter } from './scripts.ts'
import { measureRuns, type TextPiece } from './textPieces.ts'
import type { LayoutNode, StyledNode, TextStyle } from './types.ts'

interface MeasuredContent {
  pieces: TextPiece[]
  /** Whether some of the text is right-to-left. */
  isMixed: boolean
  hasBackgrounds: boolean
  placed?: PlacedContent
}
/** The last layout of the content. It is cached, since most lines stay the same while a box is resized. */
interface PlacedContent extends LineLimits {
  x: number
  y: number
  nodes: LayoutNode[]
  height: number
}
const measured = new WeakMap<TextMeasurer, WeakMap<StyledNode, MeasuredContent>>()

/** Returns the measured content. It is measured only once, for any number of layouts and widths. */
function measureContent(measurer: TextMeasurer, children: StyledNode[], { direction }: TextStyle) {
  let contents = measured.get(measurer)
  if (!contents) measured.set(measurer, (contents = new WeakMap()))
  let content = contents.get(children[0]!)
  if (!content) {
    const runs = flattenInlineRuns(children)
    content = {
      pieces: measureRuns(measurer, runs),
      isMixed: direction === 'rtl' || runs.some(({ text }) => hasRightToLeftLetter(text)),
      hasBackgrounds: runs.some(({ boxStyle }) => boxStyle),
    }
    contents.set(children[0]!, content)
  }
  return content
}

function alignmentOf({ textAlign, direction }: TextStyle) {
  const isRightToLeft = direction === 'rtl'
  if (textAlign === 'center') return 'center'
  if (isRightToLeft) return 'right'
  return textAlign === 'end' ? 'right' : textAlign
}

/** Alignments in which the horizontal position of a word depends on the width. */
const MOVING_ALIGNMENTS: ReadonlySet<string> = new Set(['center', 'right', 'justify'])

/** Lays out adjacent inline nodes in lines, within a block of the given style. */
export function layoutInlineContent(
  measurer: TextMeasurer,
  style: TextStyle,
  children: StyledNode[],
  x: number,
  y: number,
  width: number,
  isBulletItem = false,
): PlacedContent {
  const content = measureContent(measurer, children, style)
  const { pieces, isMixed, hasBackgrounds, placed } = content
  const alignment = alignmentOf(style)
  const hasSameLines = placed && hasSameLinesAt(placed, width)
  if (hasSameLines && placed.x === x && placed.y === y && !MOVING_ALIGNMENTS.has(alignment)) return placed

  const nodes: LayoutNode[] = []
  const { lines: broken, fitting, tooWide } = breakLines(measurer, pieces, width, style.whiteSpace, isBulletItem)
  const lines = isMixed
    ? splitLinesByDirection(measurer, pieces, broken, style.direction === 'rtl' ? 'rtl' : 'ltr')
    : broken
  const place: LinePlace = { x, top: y, extraSpace: 0, isMixed, hasBackgrounds }
  for (const line of lines) {
    const free = width - line.totalWidth
    if (alignment === 'center') place.x = x + free / 2
    else if (alignment === 'right') place.x = x + free
    else if (alignment === 'justify') {
      const blanks = line === lines.at(-1) ? 0 : line.words.filter(({ isSpace }) => isSpace).length
      place.extraSpace = blanks && Math.max(free / blanks, 0)
    }
    place.top += placeLine(measurer, line, place, nodes)
  }
  return (content.placed = { fitting, tooWide, x, y, nodes, height: place.top - y })
}
