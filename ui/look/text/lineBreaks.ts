import type { TextMeasurer } from './textMeasurer.ts'
import { splitBreakablePiece, type TextPiece } from './textPieces.ts'

export interface LineOfPieces {
  words: TextPiece[]
  totalWidth: number
  lineHeight: number
  /** Whether the line ends with a soft wrap, so that its text continues in the next line. */
  isWrapped: boolean
}
/**
 * Width of the widest line, and the smallest width that was too wide. The lines are the same at any width in between.
 */
export interface LineLimits {
  fitting: number
  tooWide: number
}

const CLOSING = /^[,.;:!?)\]}'"»›]+$/
/** Tolerated overflow in pixels: far too small to be visible, but larger than the rounding errors of summed widths. */
const TOLERANCE = 0.1

const emptyLine = (): LineOfPieces => ({ words: [], totalWidth: 0, lineHeight: 0, isWrapped: false })
const textOfPieces = (pieces: TextPiece[]) => pieces.map(({ text }) => text).join('')
/** Splits a text after each hyphen, but not between a minus sign and its number. */
const partsAtHyphens = (text: string) => text.split(/(?<=[a-z\d]-|-(?!\d))/i)

/** Returns the line height of a piece. An inline block includes its margins, borders and paddings. */
function lineHeightOf(measurer: TextMeasurer, { style, boxStyle }: TextPiece, isBulletItem: boolean) {
  const height = measurer.lineHeightOf(style, isBulletItem)
  if (boxStyle?.display !== 'inline-block') return height
  const { marginTop, marginBottom, paddingTop, paddingBottom, borderTopWidth, borderBottomWidth } = boxStyle
  const around = marginTop + marginBottom + paddingTop + paddingBottom + borderTopWidth + borderBottomWidth
  return height + Math.max(around, 0)
}

export const hasSameLinesAt = ({ fitting, tooWide }: LineLimits, width: number) =>
  fitting <= width && tooWide > width + TOLERANCE

class LineBreaker implements LineLimits {
  readonly lines: LineOfPieces[] = []
  fitting = 0
  tooWide = Infinity
  private line = emptyLine()
  /** Whether the line starts a paragraph. Spaces are kept there, but not after a soft wrap. */
  private isHardStart = true

  constructor(
    private readonly measurer: TextMeasurer,
    private readonly contentWidth: number,
    private readonly preservesBlanks: boolean,
  ) {}

  append(piece: TextPiece, lineHeight: number) {
    const { line } = this
    line.words.push(piece)
    line.totalWidth += piece.width
    if (lineHeight > line.lineHeight) line.lineHeight = lineHeight
    if (!piece.isSpace) this.isHardStart = false
  }

  /** Appends a piece, on a new line if it doesn't fit. */
  place(piece: TextPiece, lineHeight: number) {
    const { line, contentWidth } = this
    const isFirst = !line.words.length
    const isOver = !piece.isSpace && line.totalWidth + piece.width > contentWidth + TOLERANCE
    if (isOver) this.tooWide = Math.min(this.tooWide, line.totalWidth + piece.width)
    if (piece.isTab) {
      const stop = (Math.floor((line.totalWidth + TOLERANCE) / piece.width) + 1) * piece.width
      this.append({ ...piece, width: stop - line.totalWidth }, lineHeight)
    } else if (!isOver) {
      if (!piece.isSpace || !isFirst || this.isHardStart) this.append(piece, lineHeight)
    } else if (isFirst) this.placeAtHyphens(piece, lineHeight)
    else if (this.staysWithWord(piece)) this.append(piece, lineHeight)
    else {
      const cut = this.cutAtHyphen(piece, contentWidth - line.totalWidth)
      if (cut) this.append(cut[0], lineHeight)
      else if (this.measurer.debug) this.reportWrap(piece)
      this.finishLine(true)
      this.place(cut ? cut[1] : piece, lineHeight)
    }
  }

  placeParts(piece: TextPiece, lineHeight: number) {
    if (piece.width > this.contentWidth) this.dependOnWidth()
    for (const part of splitBreakablePiece(this.measurer, piece, this.contentWidth)) this.place(part, lineHeight)
  }

  finishLine(isSoft: boolean) {
    const { line, measurer } = this
    const { words } = line
    const hadWords = words.length > 0
    while (words.at(-1)?.isSpace) line.totalWidth -= words.pop()!.width
    this.fitting = Math.max(this.fitting, line.totalWidth)
    const last = words.at(-1)
    if (isSoft && last?.isSoftHyphenBreak) {
      const width = measurer.measureTextWidth(last.style, '-')
      words.push({ ...last, text: '-', width })
      line.totalWidth += width
    }
    if (words.length || (hadWords && this.preservesBlanks)) {
      if (measurer.debug) this.reportLine()
      this.lines.push(line)
    }
    line.isWrapped = isSoft
    this.line = emptyLine()
    this.isHardStart = !isSoft
  }

  /** Ends the line at a line feed, which may create an empty line. */
  breakHere(lineHeight: number) {
    if (this.line.words.length) this.finishLine(false)
    else this.lines.push({ ...emptyLine(), lineHeight })
    this.isHardStart = true
  }

  private staysWithWord({ text, boxClose }: TextPiece) {
    return text ? CLOSING.test(text) && !this.line.words.at(-1)!.isSpace : !!boxClose
  }
  /**
   * Limits the lines to this width, since a word that is cut at the end of a line may be cut elsewhere at any other
   * width.
   */
  private dependOnWidth() {
    this.tooWide = 0
  }
  /** Splits a hyphenated word into the part that fits and the rest, or returns null if that isn't possible. */
  private cutAtHyphen(piece: TextPiece, room: number): [TextPiece, TextPiece] | null {
    const { text } = piece
    const parts = partsAtHyphens(text)
    if (parts.length === 1) return null
    this.dependOnWidth()
    let end = 0
    for (const part of parts) {
      if (this.measurer.measureTextWidth(piece.style, text.slice(0, end + part.length)) > room) break
      end += part.length
    }
    if (!end || end === text.length) return null
    return [
      { ...this.partOf(piece, text.slice(0, end)), isSoftHyphenBreak: false },
      this.partOf(piece, text.slice(end)),
    ]
  }
  /** Appends a word that is wider than a whole line, and breaks it at its hyphens. */
  private placeAtHyphens(piece: TextPiece, lineHeight: number) {
    const parts = partsAtHyphens(piece.text)
    if (parts.length === 1) return this.append(piece, lineHeight)
    this.dependOnWidth()
    for (const text of parts) {
      const part = this.partOf(piece, text)
      if (this.line.words.length && this.line.totalWidth + part.width > this.contentWidth) this.finishLine(true)
      this.append(part, lineHeight)
    }
  }
  private partOf(piece: TextPiece, text: string): TextPiece {
    return { ...piece, text, width: this.measurer.measureTextWidth(piece.style, text) }
  }

  private reportLine() {
    const { contentWidth, line } = this
    const { totalWidth } = line
    const text = textOfPieces(line.words)
    const lineIndex = this.lines.length
    this.measurer.debug!({
      type: 'line-commit',
      message: `Line ${lineIndex}: "${text}" width=${totalWidth.toFixed(2)} / ${contentWidth}`,
      data: { lineIndex, text, totalWidth, contentWidth },
    })
  }
  private reportWrap({ text, width: pieceWidth }: TextPiece) {
    const { contentWidth, line } = this
    const lineText = textOfPieces(line.words)
    const lineWidth = line.totalWidth
    const overflow = lineWidth + pieceWidth - contentWidth
    const [over, wide, own] = [overflow, lineWidth, pieceWidth].map(width => width.toFixed(2))
    this.measurer.debug!({
      type: 'line-wrap',
      message: `"${text}" overflow=${over} wrap=true lineWidth=${wide} pieceWidth=${own} contentWidth=${contentWidth}  line="${lineText}"`,
      data: { text, overflow, lineWidth, pieceWidth, contentWidth, lineText },
    })
  }
}

/**
 * Breaks pieces into lines that fit the width, unless a word is too long. The pieces aren't modified, so that they can
 * be broken again.
 */
export function breakLines(
  measurer: TextMeasurer,
  pieces: readonly TextPiece[],
  contentWidth: number,
  whiteSpace: string,
  isBulletItem = false,
): LineLimits & { lines: LineOfPieces[] } {
  const wraps = whiteSpace !== 'nowrap' && whiteSpace !== 'pre'
  const breaker = new LineBreaker(measurer, contentWidth, whiteSpace.startsWith('pre'))
  let lineHeight = 0
  let last: TextPiece | undefined
  for (const piece of pieces) {
    if (piece.style !== last?.style || piece.boxStyle !== last.boxStyle)
      lineHeight = lineHeightOf(measurer, piece, isBulletItem)
    last = piece
    if (piece.text === '\n') breaker.breakHere(lineHeight)
    else if (!wraps) breaker.append(piece, lineHeight)
    else if (piece.breaksInside) breaker.placeParts(piece, lineHeight)
    else breaker.place(piece, lineHeight)
  }
  breaker.finishLine(false)
  return breaker
}
