const NEEDS_SEGMENTS = /[\u0e00-\u0eff\u1000-\u109f\u1780-\u17ff]/
const WIDE = String.raw`\u3000-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uac00-\ud7af\uff00-\uffef\u{20000}-\u{2a6df}`
const WIDE_LETTER = new RegExp(`[${WIDE}]`, 'u')
const WIDE_LETTER_OR_OTHERS = new RegExp(`[${WIDE}]|[^${WIDE}]+`, 'gu')

/** Whether the text is in Thai, Lao, Myanmar or Khmer, which have no spaces between words. */
export const needsWordSegmentation = (text: string) => NEEDS_SEGMENTS.test(text)
/** Whether the text has Chinese, Japanese or Korean characters. Lines may break before and after each of them. */
export const hasCJKCharacter = (text: string) => WIDE_LETTER.test(text)
export const splitAtCJKCharacters = (text: string): string[] => text.match(WIDE_LETTER_OR_OTHERS) ?? [text]
export const hasRightToLeftLetter = (text: string) => /[\u0590-\u08ff\ufb50-\ufdff\ufe70-\ufeff]/.test(text)

let segmenter: Intl.Segmenter | undefined
export function getWordSegmenter() {
  if ('Segmenter' in Intl) segmenter ??= new Intl.Segmenter(undefined, { granularity: 'word' })
  return segmenter
}
