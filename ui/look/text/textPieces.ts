import type { InlineRun } from './inlineRuns.ts'
import type { Measuring } from './measuring.ts'
import { getWordSegmenter, hasCJKCharacter, needsWordSegmentation, splitAtCJKCharacters } from './scripts.ts'
import type { TextStyle } from './types.ts'

/** A word, a blank or the edge of an inline box: lines may break on both sides of it. */
export interface TextPiece {
  text: string
  width: number
  style: TextStyle
  isSpace: boolean
  isTab: boolean
  /** A line that ends with it shows a hyphen. */
  isSoftHyphenBreak: boolean
  /** Where a line may break, too, if need be. */
  breaksInside: boolean
  /** How deep it stands in text of the other direction, once that is known. Odd ones are read from the right. */
  level: number
  boxStyle?: TextStyle
  boxOpen?: TextStyle
  boxClose?: TextStyle
}
/** Where measuring a run has come. */
interface Progress {
  /** The piece before, which the next letters may move closer to. */
  before: string
  /** All that was reported, for whoever looks for a fault. */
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

export function measureRuns(measuring: Measuring, runs: InlineRun[]) {
  const pieces: TextPiece[] = []
  for (const run of runs) {
    const { boxOpen, boxClose, style } = run
    const text = applyTextTransform(run.text, style.textTransform)
    const left = boxOpen ? boxOpen.paddingLeft + boxOpen.borderLeftWidth : 0
    const right = boxClose ? boxClose.paddingRight + boxClose.borderRightWidth : 0
    if (text && boxOpen && boxClose) {
      const width = style.marginLeft + left + measuring.measureTextWidth(style, text) + right + style.marginRight
      pieces.push({ ...pieceOf(run, text, width), breaksInside: false, boxOpen, boxClose })
    } else if (text) {
      for (const [index, line] of text.split('\n').entries()) {
        if (index) pieces.push(pieceOf(run, '\n', 0))
        if (line) measurePieces(measuring, line, run, pieces)
      }
    } else if (boxOpen) {
      if (left > 0) pieces.push({ ...pieceOf(run, '', left), boxOpen })
    } else if (right > 0) pieces.push({ ...pieceOf(run, '', right), boxClose })
  }
  return pieces
}

/** Adds the pieces of a text without line feeds. */
function measurePieces(
  measuring: Measuring,
  text: string,
  run: InlineRun,
  pieces: TextPiece[],
  progress: Progress = { before: '', text: '', width: 0 },
) {
  if (/[\u200b\u00ad]/.test(text)) measureBetweenMarks(measuring, text, run, pieces, progress)
  else if (run.style.whiteSpace.startsWith('pre')) measurePreserved(measuring, text, run, pieces)
  else measureCollapsed(measuring, text, run, pieces, progress)
}

/** Soft hyphens and zero-width blanks are never drawn: they say where a word may break. */
function measureBetweenMarks(
  measuring: Measuring,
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
      measurePieces(measuring, part, run, pieces, progress)
      hyphenate(before)
    }
  }
  hyphenate(pieces.at(-1))
}

function measurePreserved(measuring: Measuring, text: string, run: InlineRun, pieces: TextPiece[]) {
  for (const part of text.match(/ +|\t|[^ \t]+/g) ?? []) {
    if (part === '\t') {
      const width = TAB_BLANKS * measuring.measureTextWidth(run.style, ' ')
      pieces.push({ ...pieceOf(run, part, width, true), isTab: true })
    } else pieces.push(pieceOf(run, part, measuring.measureTextWidth(run.style, part), part.startsWith(' ')))
  }
}

/**
 * A word is measured between its neighbours, so that the pieces together are as wide as the run in one go. Measuring
 * all that stands before it each time would say the same, but take ages for a long text.
 */
function measureCollapsed(measuring: Measuring, text: string, run: InlineRun, pieces: TextPiece[], progress: Progress) {
  const { style } = run
  const isSegmented = needsWordSegmentation(text)
  const blankWidth = measuring.measureTextWidth(style, ' ')
  const blank = pieceOf(run, ' ', blankWidth + style.wordSpacing, true)
  // Every other part is blank.
  const parts = text.split(/([ \t\r\f\v]+)/)
  for (const [index, part] of parts.entries()) {
    if (!part) continue
    if (index % 2) {
      pieces.push(blank)
      progress.before = ' '
      if (measuring.debug) progress.text += ' '
      progress.width += blankWidth
      continue
    }
    const segments = isSegmented ? segmentsOf(part) : [part]
    for (const [at, word] of segments.entries()) {
      const behind = at + 1 < segments.length || index + 1 === parts.length ? '' : ' '
      const width = measuring.measureBetween(style, progress.before, word, behind)
      pieces.push(pieceOf(run, word, width))
      if (measuring.debug) reportWord(measuring, style, word, width, progress)
      progress.before = word
      progress.width += width
    }
  }
}
const segmentsOf = (word: string) => {
  const segmenter = getWordSegmenter()
  return segmenter ? Array.from(segmenter.segment(word), ({ segment }) => segment) : [word]
}
function reportWord(measuring: Measuring, style: TextStyle, text: string, deltaWidth: number, progress: Progress) {
  const directWidth = measuring.measureTextWidth(style, text)
  const [delta, direct, diff] = [deltaWidth, directWidth, deltaWidth - directWidth].map(width => width.toFixed(2))
  const { fontFamily: font, fontSize } = style
  measuring.debug!({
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

/** As many letters at a time as fit into the width. */
function cutToWidth(measuring: Measuring, style: TextStyle, text: string, width: number) {
  const parts: string[] = []
  let part = ''
  for (const letter of text) {
    if (part && measuring.measureTextWidth(style, part + letter) > width) {
      parts.push(part)
      part = ''
    }
    part += letter
  }
  return [...parts, part]
}

/** Wide letters stand alone. A word too wide for any line is cut where one is full, if its style lets it. */
export function splitBreakablePiece(measuring: Measuring, piece: TextPiece, contentWidth: number): TextPiece[] {
  const { style, text: whole } = piece
  const isCut = piece.width > contentWidth && breaksAnywhere(style)
  const letters = splitAtCJKCharacters(whole)
  const texts = isCut ? letters.flatMap(part => cutToWidth(measuring, style, part, contentWidth)) : letters
  if (texts.length === 1) return [piece]
  return texts.map((text, at) => ({
    ...piece,
    text,
    width: measuring.measureTextWidth(style, text),
    isSoftHyphenBreak: piece.isSoftHyphenBreak && at === texts.length - 1,
  }))
}
