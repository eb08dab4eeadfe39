const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/**
 * Returns the range that a click selects. A double click selects the word, and a triple click selects the paragraph.
 */
export function clickSelectionRange(text: string, index: number, clicks: number): [from: number, to: number] {
  if (clicks < 2) return [index, index]
  const start = text.slice(0, index).lastIndexOf('\n') + 1
  const next = text.indexOf('\n', index)
  const paragraph = text.slice(start, next < 0 ? undefined : next)
  if (clicks > 2) return [start, start + paragraph.length]
  const touching = [...words.segment(paragraph)].filter(
    ({ index: at, segment }) => start + at <= index && index <= start + at + segment.length,
  )
  // Between a word and a space, select the word.
  const clicked = touching.findLast(({ isWordLike }) => isWordLike) ?? touching.at(-1)
  if (!clicked) return [index, index]
  return [start + clicked.index, start + clicked.index + clicked.segment.length]
}
