import { type Direction, embeddingLevelsOf } from './direction.ts'
import type { LineOfPieces } from './lineBreaks.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import type { TextPiece } from './textPieces.ts'
import type { TextStyle } from './types.ts'

const stylesWithOtherDirection = new WeakMap<TextStyle, TextStyle>()
function withDirection(style: TextStyle, level: number) {
  const direction = level % 2 ? 'rtl' : 'ltr'
  if (style.direction === direction) return style
  let other = stylesWithOtherDirection.get(style)
  if (!other) stylesWithOtherDirection.set(style, (other = { ...style, direction }))
  return other
}

export const isInlineBlock = ({ text, boxOpen, boxClose }: TextPiece) => !!(text && boxOpen && boxClose)
/** Returns the text that determines the direction. An inline block counts as a single neutral character. */
const bidiTextOf = (piece: TextPiece) => (isInlineBlock(piece) ? '\ufffc' : piece.text)

/** Cached levels, since the text is the same at nearly every width. */
const known = new WeakMap<readonly TextPiece[], { text: string; levels: Uint8Array }>()
function levelsOfLines(pieces: readonly TextPiece[], lines: readonly LineOfPieces[], direction: Direction) {
  const text = lines.map(({ words, isWrapped }) => words.map(bidiTextOf).join('') + (isWrapped ? ' ' : '\n')).join('')
  let found = known.get(pieces)
  if (found?.text !== text) known.set(pieces, (found = { text, levels: embeddingLevelsOf(text, direction) }))
  return found.levels
}

/** Splits a piece that begins at `start` wherever the direction changes. */
function splitPieceByDirection(
  measurer: TextMeasurer,
  piece: TextPiece,
  levels: Uint8Array,
  start: number,
): TextPiece[] {
  const end = start + bidiTextOf(piece).length
  const parts: TextPiece[] = []
  for (let from = start, to = start; from < end; from = to) {
    const level = levels[from]!
    while (to < end && levels[to] === level) to++
    const part = { ...piece, level, style: withDirection(piece.style, level) }
    if (to - from < end - start) {
      part.text = piece.text.slice(from - start, to - start)
      part.width = measurer.measureTextWidth(piece.style, part.text)
    }
    parts.push(part)
  }
  if (parts.length) return parts
  // The edge of an inline box has the direction of the text inside.
  return [{ ...piece, level: levels[piece.boxOpen ? start : Math.max(start - 1, 0)]! }]
}

/**
 * Joins the pieces of a line that has a single style and neither tabs nor inline boxes. Returns null for any other
 * line.
 */
function joinPieces(measurer: TextMeasurer, words: readonly TextPiece[]): TextPiece[] | null {
  const [first] = words
  const isPlain = words.every(({ style, isTab, boxStyle }) => style === first!.style && !isTab && !boxStyle)
  if (!first || !isPlain) return null
  const text = words.map(word => word.text).join('')
  const [style, width] = [withDirection(first.style, 0), measurer.measureTextWidth(first.style, text)]
  return [{ ...first, text, style, width, isSpace: false }]
}

/**
 * Splits the pieces of all lines, so that each has a single direction, or joins a line into one piece that the canvas
 * reorders itself.
 */
export function splitLinesByDirection(
  measurer: TextMeasurer,
  pieces: readonly TextPiece[],
  lines: readonly LineOfPieces[],
  direction: Direction,
) {
  const levels = levelsOfLines(pieces, lines, direction)
  let at = 0
  return lines.map((line, index): LineOfPieces => {
    const words: TextPiece[] = []
    for (const piece of line.words) {
      words.push(...splitPieceByDirection(measurer, piece, levels, at))
      at += bidiTextOf(piece).length
    }
    // Skip the separator between two lines.
    at++
    // The order in a wrapped line can depend on the text of the adjacent line.
    const isWhole = direction === 'ltr' && !line.isWrapped && !lines[index - 1]?.isWrapped
    return { ...line, words: (isWhole && joinPieces(measurer, line.words)) || words }
  })
}
