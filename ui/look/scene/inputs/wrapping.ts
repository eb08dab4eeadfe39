import { type Direction, directionOf } from '../../text/direction.ts'
import { isWithinCharacter } from './characters.ts'

export interface WrappedLine {
  text: string
  /** Index of the line's first character in the whole text. */
  startIndex: number
  direction: Direction
}

/** Returns how many characters from `start` on fit, at least one. Never measures a long text as a whole. */
function countFitting(context: CanvasRenderingContext2D, text: string, start: number, end: number, width: number) {
  const fits = (count: number) => context.measureText(text.slice(start, start + count)).width <= width
  const rest = end - start
  let least = 1
  let most = Math.min(32, rest)
  while (fits(most)) {
    if (most === rest) return rest
    least = most
    most = Math.min(most * 2, rest)
  }
  // From here on, `least` characters fit (or are the required one), and `most` don't.
  while (least + 1 < most) {
    const middle = (least + most) >> 1
    if (fits(middle)) least = middle
    else most = middle
  }
  if (!isWithinCharacter(text, start + least)) return least
  return least > 1 ? least - 1 : 2
}

/** Wraps a text at line feeds, at spaces, and within words that are too long for a line. */
export function wrapTextAreaLines(context: CanvasRenderingContext2D, text: string, width: number): WrappedLine[] {
  const lines: WrappedLine[] = []
  let start = 0
  const usual = directionOf(text) ?? 'ltr'
  for (const paragraph of text.split('\n')) {
    const end = start + paragraph.length
    const direction = directionOf(paragraph) ?? usual
    if (!paragraph) lines.push({ text: '', startIndex: start, direction })
    while (start < end) {
      let next = start + countFitting(context, text, start, end, width)
      let isAtSpace = false
      if (next < end) {
        const space = text[next] === ' ' ? next : text.lastIndexOf(' ', next - 1)
        isAtSpace = space > start
        if (isAtSpace) next = space
      }
      lines.push({ text: text.slice(start, next), startIndex: start, direction })
      start = isAtSpace ? next + 1 : next
    }
    start = end + 1
  }
  return lines
}

/** Returns the index of the last line that starts at or before the caret. */
export function lineIndexOfCaret(lines: readonly WrappedLine[], index: number) {
  const next = lines.findIndex(({ startIndex }) => startIndex > index)
  return (next < 0 ? lines.length : next) - 1
}
