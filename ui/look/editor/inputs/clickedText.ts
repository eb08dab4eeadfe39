const words = new Intl.Segmenter(undefined, { granularity: 'word' })

/** What a click selects, from one end to the other: the second one the word that is there, the third the paragraph. */
export function clickedText(text: string, index: number, clicks: number): [from: number, to: number] {
  if (clicks < 2) return [index, index]
  const start = text.slice(0, index).lastIndexOf('\n') + 1
  const next = text.indexOf('\n', index)
  const paragraph = text.slice(start, next < 0 ? undefined : next)
  if (clicks > 2) return [start, start + paragraph.length]
  const touching = [...words.segment(paragraph)].filter(
    ({ index: at, segment }) => start + at <= index && index <= start + at + segment.length,
  )
  // Between a word and a blank, the word is meant.
  const clicked = touching.findLast(({ isWordLike }) => isWordLike) ?? touching.at(-1)
  if (!clicked) return [index, index]
  return [start + clicked.index, start + clicked.index + clicked.segment.length]
}
