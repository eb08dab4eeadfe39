import { fontString, type Measuring } from './measuring.ts'
import { splitBreakablePiece, type TextPiece } from './textPieces.ts'
import type { TextStyle } from './types.ts'

export interface LineOfPieces {
  words: TextPiece[]
  totalWidth: number
  lineHeight: number
}

const CLOSING = /^[,.;:!?)\]}'"»›]+$/
/** Far below what anybody sees, and above what adding up many widths loses. */
const TOLERANCE = 0.1

const textOfPieces = (pieces: TextPiece[]) => pieces.map(({ text }) => text).join('')

export function hasMixedFonts(pieces: TextPiece[]) {
  const fonts = new Set(pieces.filter(({ text, isSpace }) => text && !isSpace).map(({ style }) => fontString(style)))
  return fonts.size > 1
}

const isHyphenated = (text: string) => /-./s.test(text)
/** Behind each hyphen. */
const partsAtHyphens = (text: string) => text.split(/(?<=-)/)

/** An inline block stands in the line with all that is around it. */
function lineHeightOf(measuring: Measuring, { style, boxStyle }: TextPiece, isBulletItem: boolean) {
  const height = measuring.lineHeightOf(style, isBulletItem)
  if (boxStyle?.display !== 'inline-block') return height
  const { marginTop, marginBottom, paddingTop, paddingBottom, borderTopWidth, borderBottomWidth } = boxStyle
  const around = marginTop + marginBottom + paddingTop + paddingBottom + borderTopWidth + borderBottomWidth
  return height + Math.max(around, 0)
}

/** Lines no wider than the content, as far as the words allow. The pieces stay as they are, to be broken again. */
export function breakLines(
  measuring: Measuring,
  pieces: readonly TextPiece[],
  contentWidth: number,
  whiteSpace: string,
  isBulletItem = false,
) {
  const wraps = whiteSpace !== 'nowrap' && whiteSpace !== 'pre'
  const preserves = whiteSpace.startsWith('pre')
  const lines: LineOfPieces[] = []
  let line: LineOfPieces = { words: [], totalWidth: 0, lineHeight: 0 }
  /** Blanks stay at the start of a paragraph, but not behind a break of ours. */
  let isHardStart = true
  let lineHeight = 0
  let measured: { style: TextStyle; boxStyle?: TextStyle } | undefined

  function append(piece: TextPiece) {
    line.words.push(piece)
    line.totalWidth += piece.width
    line.lineHeight = Math.max(line.lineHeight, lineHeight)
    if (!piece.isSpace) isHardStart = false
  }
  function commit(isSoft: boolean) {
    const { words } = line
    const hadWords = words.length > 0
    while (words.at(-1)?.isSpace) line.totalWidth -= words.pop()!.width
    const last = words.at(-1)
    if (isSoft && last?.isSoftHyphenBreak) {
      const width = measuring.measureTextWidth(last.style, '-')
      words.push({ ...last, text: '-', width })
      line.totalWidth += width
    }
    if (words.length || (hadWords && preserves)) {
      if (measuring.debug) reportLine()
      lines.push(line)
    }
    line = { words: [], totalWidth: 0, lineHeight: 0 }
    isHardStart = !isSoft
  }
  function reportLine() {
    const text = textOfPieces(line.words)
    const { totalWidth } = line
    measuring.debug!({
      type: 'line-commit',
      message: `Line ${lines.length}: "${text}" width=${totalWidth.toFixed(2)} / ${contentWidth}`,
      data: { lineIndex: lines.length, text, totalWidth, contentWidth },
    })
  }
  function reportWrap({ text, width: pieceWidth }: TextPiece) {
    const lineText = textOfPieces(line.words)
    const lineWidth = line.totalWidth
    const overflow = lineWidth + pieceWidth - contentWidth
    const [over, wide, own] = [overflow, lineWidth, pieceWidth].map(width => width.toFixed(2))
    measuring.debug!({
      type: 'line-wrap',
      message: `"${text}" overflow=${over} wrap=true lineWidth=${wide} pieceWidth=${own} contentWidth=${contentWidth}  line="${lineText}"`,
      data: { text, overflow, lineWidth, pieceWidth, contentWidth, lineText },
    })
  }

  const staysWithWord = ({ text, boxClose }: TextPiece) =>
    text ? CLOSING.test(text) && !line.words.at(-1)!.isSpace : !!boxClose
  /** Measured as one text, a line may be a trifle shorter than its pieces. */
  function fitsAsOneText(piece: TextPiece) {
    if (line.totalWidth + piece.width - contentWidth >= 1) return false
    const words = [...line.words, piece]
    return (
      !hasMixedFonts(words) && measuring.measureTextWidth(piece.style, textOfPieces(words)) <= contentWidth + TOLERANCE
    )
  }
  /** As much of a hyphenated word as the line has room for, and the rest. */
  function cutAtHyphen(piece: TextPiece, room: number): [TextPiece, TextPiece] | null {
    const { text, style } = piece
    let end = 0
    for (const part of partsAtHyphens(text)) {
      if (measuring.measureTextWidth(style, text.slice(0, end + part.length)) > room) break
      end += part.length
    }
    if (!end || end === text.length) return null
    const pieceOf = (part: string) => ({ ...piece, text: part, width: measuring.measureTextWidth(style, part) })
    return [{ ...pieceOf(text.slice(0, end)), isSoftHyphenBreak: false }, pieceOf(text.slice(end))]
  }
  function place(piece: TextPiece) {
    const isOver = !piece.isSpace && line.totalWidth + piece.width > contentWidth
    if (isOver && line.words.length && !staysWithWord(piece) && !fitsAsOneText(piece)) {
      const cut = cutAtHyphen(piece, contentWidth - line.totalWidth)
      if (cut) append(cut[0])
      else if (measuring.debug) reportWrap(piece)
      commit(true)
      place(cut ? cut[1] : piece)
    } else if (isOver && !line.words.length && isHyphenated(piece.text)) {
      for (const text of partsAtHyphens(piece.text)) {
        const width = measuring.measureTextWidth(piece.style, text)
        if (line.words.length && line.totalWidth + width > contentWidth) commit(true)
        append({ ...piece, text, width })
      }
    } else if (piece.isTab) {
      const stop = (Math.floor((line.totalWidth + TOLERANCE) / piece.width) + 1) * piece.width
      append({ ...piece, width: stop - line.totalWidth })
    } else if (!piece.isSpace || line.words.length || isHardStart) append(piece)
  }

  for (const piece of pieces) {
    if (piece.style !== measured?.style || piece.boxStyle !== measured.boxStyle) {
      lineHeight = lineHeightOf(measuring, piece, isBulletItem)
      measured = piece
    }
    if (piece.text === '\n') {
      if (line.words.length) commit(false)
      else lines.push({ words: [], totalWidth: 0, lineHeight })
      isHardStart = true
    } else if (!wraps) append(piece)
    else if (piece.breaksInside) splitBreakablePiece(measuring, piece, contentWidth).forEach(place)
    else place(piece)
  }
  commit(false)
  return lines
}
