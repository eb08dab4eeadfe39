import type { InlineRun } from './inlineRuns.ts'
import type { TextMeasurer } from './textMeasurer.ts'
import { getWordSegmenter, hasCJKCharacter, needsWordSegmentation, splitAtCJKCharacters } from './scripts.ts'
import type { TextStyle } from './types.ts'

/** A word, a space or the edge of an inline box. Lines may break before and after it. */
export interface TextPiece {
  text: string
  width: number
  style: TextStyle
  isSpace: boolean
  isTab: boolean
  /** Whether a line that ends with this piece shows a hyphen. */
  isSoftHyphenBreak: boolean
  /** Whether a line may also break within this piece. */
  breaksInside: boolean
  /** Bidi embedding level, once it is known. Odd levels are right-to-left. */
  level: number
  boxStyle?: TextStyle
  boxOpen?: TextStyle
  boxClose?: TextStyle
}
/** State while measuring a run. */
interface Progress {
  /** Previous piece, which matters for kerning. */
  before: string
  /** Text measured so far, for debug messages. */
  text: string
  width: number
}

const TAB_BLANKS = 8

function applyTextTransform(text: string, transform: string) {
  if (transform === 'uppercase') return text.toUpperCase()
  if (transform === 'lowercase') return text.toLowerCase()
  if (transform === 'capitalize') return text.replace(/\b\w/g, letter => letter.toUpperCase())
  return text
}

const breaksAnywhere = ({ overflowWrap, wordBreak }: TextStyle) =>
  overflowWrap === 'break-word' || wordBreak === 'break-all'

const pieceOf = ({ style, boxStyle }: InlineRun, text: string, width: number, isSpace = false): TextPiece => ({
  text,
  width,
  style,
  isSpace,
  isTab: false,
  isSoftHyphenBreak: false,
  breaksInside: !isSpace && text.length > 1 && (breaksAnywhere(style) || hasCJKCharacter(text)),
  level: 0,
  boxStyle,
  boxOpen: undefined,
  boxClose: undefined,
})

export function measureRuns(measurer: TextMeasurer, runs: InlineRun[]) {
  const pieces: TextPiece[] = []
  for (const run of runs) {
    const { boxOpen, boxClose, style } = run
    const text = applyTextTransform(run.text, style.textTransform)
    const left = boxOpen ? boxOpen.paddingLeft + boxOpen.borderLeftWidth : 0
    const right = boxClose ? boxClose.paddingRight + boxClose.borderRightWidth : 0
    if (text && boxOpen && boxClose) {
      const width = style.marginLeft + left + measurer.measureTextWidth(style, text) + right + style.marginRight
      pieces.push({ ...pieceOf(run, text, width), breaksInside: false, boxOpen, boxClose })
    } else if (text) {
      for (const [index, line] of text.split('\n').entries()) {
        if (index) pieces.push(pieceOf(run, '\n', 0))
        if (line) measurePieces(measurer, line, run, pieces)
      }
    } else if (boxOpen) {
      if (left > 0) pieces.push({ ...pieceOf(run, '', left), boxOpen })
    } else if (right > 0) pieces.push({ ...pieceOf(run, '', right), boxClose })
  }
  return pieces
}

/** Adds the pieces of a text without line feeds. */
function measurePieces(
  measurer: TextMeasurer,
  text: string,
  run: InlineRun,
  pieces: TextPiece[],
  progress: Progress = { before: '', text: '', width: 0 },
) {
  if (/[\u200b\u00ad]/.test(text)) measureBetweenMarks(measurer, text, run, pieces, progress)
  else if (run.style.whiteSpace.startsWith('pre')) measurePreserved(measurer, text, run, pieces)
  else measureCollapsed(measurer, text, run, pieces, progress)
}

/** Adds the pieces between soft hyphens and zero-width spaces. These are never drawn, but allow line breaks. */
function measureBetweenMarks(
  measurer: TextMeasurer,
  text: string,
  run: InlineRun,
  pieces: TextPiece[],
  progress: Progress,
) {
  let isHyphenPending = false
  const hyphenate = (piece?: TextPiece) => {
    if (isHyphenPending && piece && !piece.isSpace) piece.isSoftHyphenBreak = true
    isHyphenPending = false
  }
  for (const part of text.match(/[\u200b\u00ad]|[^\u200b\u00ad]+/g) ?? []) {
    if (part === '\u00ad') isHyphenPending = true
    else if (part === '\u200b') isHyphenPending = false
    else {
      const before = pieces.at(-1)
      measurePieces(measurer, part, run, pieces, progress)
      hyphenate(before)
    }
  }
  hyphenate(pieces.at(-1))
}

function measurePreserved(measurer: TextMeasurer, text: string, run: InlineRun, pieces: TextPiece[]) {
  for (const part of text.match(/ +|\t|[^ \t]+/g) ?? []) {
    if (part === '\t') {
      const width = TAB_BLANKS * measurer.measureTextWidth(run.style, ' ')
      pieces.push({ ...pieceOf(run, part, width, true), isTab: true })
    } else pieces.push(pieceOf(run, part, measurer.measureTextWidth(run.style, part), part.startsWith(' ')))
  }
}

/**
 * Adds the pieces of a text whose whitespace is collapsed. Each word is measured between its neighbors, so that the
 * widths add up to that of the whole run. Measuring with the whole text before it would give the same result, but is
 * too slow for long texts.
 */
function measureCollapsed(
  measurer: TextMeasurer,
  text: string,
  run: InlineRun,
  pieces: TextPiece[],
  progress: Progress,
) {
  const { style } = run
  const isSegmented = needsWordSegmentation(text)
  const blankWidth = measurer.measureTextWidth(style, ' ')
  const blank = pieceOf(run, ' ', blankWidth + style.wordSpacing, true)
  // Parts with an odd index are whitespace.
  const parts = text.split(/([ \t\r\f\v]+)/)
  for (const [index, part] of parts.entries()) {
    if (!part) continue
    if (index % 2) {
      pieces.push(blank)
      progress.before = ' '
      if (measurer.debug) progress.text += ' '
      progress.width += blankWidth
      continue
    }
    const segments = isSegmented ? segmentsOf(part) : [part]
    for (const [at, word] of segments.entries()) {
      const behind = at + 1 < segments.length || index + 1 === parts.length ? '' : ' '
      const width = measurer.measureBetween(style, progress.before, word, behind)
      pieces.push(pieceOf(run, word, width))
      if (measurer.debug) reportWord(measurer, style, word, width, progress)
      progress.before = word
      progress.width += width
    }
  }
}
const segmentsOf = (word: string) => {
  const segmenter = getWordSegmenter()
  return segmenter ? Array.from(segmenter.segment(word), ({ segment }) => segment) : [word]
}
function reportWord(measurer: TextMeasurer, style: TextStyle, text: string, deltaWidth: number, progress: Progress) {
  const directWidth = measurer.measureTextWidth(style, text)
  const [delta, direct, diff] = [deltaWidth, directWidth, deltaWidth - directWidth].map(width => width.toFixed(2))
  const { fontFamily: font, fontSize } = style
  measurer.debug!({
    type: 'measure-word',
    message: `"${text}" delta=${delta} direct=${direct} diff=${diff} cumText="${progress.text}${text}"`,
    data: {
      text,
      deltaWidth,
      directWidth,
      cumWidth: progress.width + deltaWidth,
      prevCum: progress.width,
      font,
      fontSize,
    },
  })
  progress.text += text
}

/** Splits a text into parts with as many letters as fit into the width. */
function cutToWidth(measurer: TextMeasurer, style: TextStyle, text: string, width: number) {
  const parts: string[] = []
  let part = ''
  for (const letter of text) {
    if (part && measurer.measureTextWidth(style, part + letter) > width) {
      parts.push(part)
      part = ''
    }
    part += letter
  }
  return [...parts, part]
}

/**
 * Splits a piece at CJK characters. If its style allows it, a word that is wider than a line is also split where the
 * line is full.
 */
export function splitBreakablePiece(measurer: TextMeasurer, piece: TextPiece, contentWidth: number): TextPiece[] {
  const { style, text: whole } = piece
  const isCut = piece.width > contentWidth && breaksAnywhere(style)
  const letters = splitAtCJKCharacters(whole)
  const texts = isCut ? letters.flatMap(part => cutToWidth(measurer, style, part, contentWidth)) : letters
  if (texts.length === 1) return [piece]
  return texts.map((text, at) => ({
    ...piece,
    text,
    width: measurer.measureTextWidth(style, text),
    isSoftHyphenBreak: piece.isSoftHyphenBreak && at === texts.length - 1,
  }))
}
