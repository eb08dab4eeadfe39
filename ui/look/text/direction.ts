import createBidi from 'bidi-js'
import { hasRightToLeftLetter } from './scripts.ts'

export type Direction = 'ltr' | 'rtl'

const bidi = createBidi()

/** Returns the direction of a text's first letter, or null without a letter. */
export function directionOf(text: string): Direction | null {
  const first = /[\p{L}\u200e\u200f]/u.exec(text)?.[0]
  if (!first) return null
  return first === '\u200f' || hasRightToLeftLetter(first) ? 'rtl' : 'ltr'
}

/** Replaces emojis with neutral characters, since the bidi library treats each half of an emoji as a letter. */
const hideEmojis = (text: string) =>
  text.replace(/[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}]/gu, ({ length }) =>
    '\ufffc'.repeat(length),
  )

/** Returns the bidi embedding level of each character. Odd levels are right-to-left. */
export const embeddingLevelsOf = (text: string, direction: Direction): Uint8Array =>
  bidi.getEmbeddingLevels(hideEmojis(text), direction).levels

/** Reorders the items of a line from reading order to visual order, which is from left to right. */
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

/** A run of characters with the same embedding level. */
export interface BidiRun {
  start: number
  end: number
  level: number
}
/** Returns the runs of a line in visual order, which is from left to right. */
export function visualRunsOf(text: string, direction: Direction): BidiRun[] {
  if (direction === 'ltr' && !hasRightToLeftLetter(text)) return [{ start: 0, end: text.length, level: 0 }]
  const runs: BidiRun[] = []
  for (const [at, level] of embeddingLevelsOf(text, direction).entries()) {
    const last = runs.at(-1)
    if (last?.level === level) last.end = at + 1
    else runs.push({ start: at, end: at + 1, level })
  }
  return inVisualOrder(runs)
}
