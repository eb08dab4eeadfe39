import createBidi from 'bidi-js'
import { hasRightToLeftLetter } from './scripts.ts'

export type Direction = 'ltr' | 'rtl'

const bidi = createBidi()

/** From which side a text is read, as its first letter says; null without a letter. */
export function directionOf(text: string): Direction | null {
  const first = /[\p{L}\u200e\u200f]/u.exec(text)?.[0]
  if (!first) return null
  return first === '\u200f' || hasRightToLeftLetter(first) ? 'rtl' : 'ltr'
}

/** The package takes each half of an emoji for a letter. */
const hideEmojis = (text: string) =>
  text.replace(/[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}]/gu, ({ length }) =>
    '\ufffc'.repeat(length),
  )

/** How deep each character stands in text of the other direction: it is read from the right when that is odd. */
export const levelsOf = (text: string, direction: Direction): Uint8Array =>
  bidi.getEmbeddingLevels(hideEmojis(text), direction).levels

/** Puts what stands in a line in the order in which it is seen, from left to right. */
export function inVisualOrder<Item extends { level: number }>(items: readonly Item[]): Item[] {
  const seen = [...items]
  for (let level = Math.max(...items.map(item => item.level)); level > 0; level--)
    for (let start = 0; start < seen.length; start++) {
      let end = start
      while (end < seen.length && seen[end]!.level >= level) end++
      if (end > start + 1) seen.splice(start, end - start, ...seen.slice(start, end).reverse())
      start = end
    }
  return seen
}

/** A part of a line that is read in one go. */
export interface DirectedPart {
  start: number
  end: number
  level: number
}
/** The parts of a line as they stand on the screen, from left to right. */
export function partsOfLine(text: string, direction: Direction): DirectedPart[] {
  if (direction === 'ltr' && !hasRightToLeftLetter(text)) return [{ start: 0, end: text.length, level: 0 }]
  const parts: DirectedPart[] = []
  for (const [at, level] of levelsOf(text, direction).entries()) {
    const last = parts.at(-1)
    if (last?.level === level) last.end = at + 1
    else parts.push({ start: at, end: at + 1, level })
  }
  return inVisualOrder(parts)
}
