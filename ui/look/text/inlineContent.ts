import { flattenInlineRuns } from './inlineRuns.ts'
import { breakLines } from './lineBreaks.ts'
import type { Measuring } from './measuring.ts'
import { placeLine } from './placedLine.ts'
import { hasRightToLeftLetter } from './scripts.ts'
import { measureRuns, type TextPiece } from './textPieces.ts'
import type { LayoutNode, StyledNode, TextStyle } from './types.ts'

interface MeasuredContent {
  pieces: TextPiece[]
  /** With letters that are read from the right. */
  isMixed: boolean
  hasBackgrounds: boolean
}
const measured = new WeakMap<Measuring, WeakMap<StyledNode, MeasuredContent>>()

/** Content is measured once, however often and however wide it is laid out. */
function measureContent(measuring: Measuring, children: StyledNode[]) {
  let contents = measured.get(measuring)
  if (!contents) measured.set(measuring, (contents = new WeakMap()))
  let content = contents.get(children[0]!)
  if (!content) {
    const runs = flattenInlineRuns(children)
    content = {
      pieces: measureRuns(measuring, runs),
      isMixed: runs.some(({ text }) => hasRightToLeftLetter(text)),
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

/** Lays out neighbours that flow in lines within a block of that style. */
export function layoutInlineContent(
  measuring: Measuring,
  style: TextStyle,
  children: StyledNode[],
  x: number,
  y: number,
  width: number,
  isBulletItem = false,
) {
  const nodes: LayoutNode[] = []
  const { pieces, isMixed, hasBackgrounds } = measureContent(measuring, children)
  const lines = breakLines(measuring, pieces, width, style.whiteSpace, isBulletItem)
  const order = style.direction === 'rtl' ? 'rightToLeft' : isMixed ? 'mixed' : 'leftToRight'
  const alignment = alignmentOf(style)
  let top = y
  for (const [index, line] of lines.entries()) {
    const free = width - line.totalWidth
    const isFilled = alignment === 'justify' && index < lines.length - 1 && free > 0
    const blanks = isFilled ? line.words.filter(({ isSpace }) => isSpace).length : 0
    const start = alignment === 'center' ? x + free / 2 : alignment === 'right' ? x + free : x
    top += placeLine(
      measuring,
      line,
      { x: start, top, extraSpace: blanks && free / blanks, order, hasBackgrounds },
      nodes,
    )
  }
  return { nodes, height: top - y }
}
