import { flattenInlineRuns } from './inlineRuns.ts'
import { breakLines } from './lineBreaks.ts'
import type { Measuring } from './measuring.ts'
import { placeLine } from './placedLine.ts'
import { measureRuns, type TextPiece } from './textPieces.ts'
import type { LayoutNode, StyledNode, TextStyle } from './types.ts'

const measured = new WeakMap<Measuring, WeakMap<StyledNode, TextPiece[]>>()

/** Content is measured once, however often and however wide it is laid out. */
function piecesOf(measuring: Measuring, children: StyledNode[]) {
  let contents = measured.get(measuring)
  if (!contents) measured.set(measuring, (contents = new WeakMap()))
  let pieces = contents.get(children[0]!)
  if (!pieces) contents.set(children[0]!, (pieces = measureRuns(measuring, flattenInlineRuns(children))))
  return pieces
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
  const lines = breakLines(measuring, piecesOf(measuring, children), width, style.whiteSpace, isBulletItem)
  const alignment = alignmentOf(style)
  let top = y
  for (const [index, line] of lines.entries()) {
    const free = width - line.totalWidth
    const blanks =
      alignment === 'justify' && index < lines.length - 1 && free > 0
        ? line.words.filter(word => word.isSpace).length
        : 0
    const start = alignment === 'center' ? x + free / 2 : alignment === 'right' ? x + free : x
    top += placeLine(measuring, line, start, top, blanks && free / blanks, style.direction === 'rtl', nodes)
  }
  return { nodes, height: top - y }
}
