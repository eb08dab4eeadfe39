/** A union of the words in a string literal type. */
export type Words<Text extends string, Found = never> = Text extends `${infer Word} ${infer Rest}`
  ? Words<Rest, Found | Word>
  : Found | Text

export const isEmoji = (text: string) => /^\p{Emoji}$/u.test(text)
export const isBlank = (text: string | null | undefined): text is null | undefined | '' => !text?.trim()
export const isNotBlank = (text: string | null | undefined): text is string => !isBlank(text)
export const orDefault = (text: string | null | undefined, fallback: string) => (isNotBlank(text) ? text : fallback)
export const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** Returns "Experience List" for `ExperienceList`. */
export const separateWords = (name: string) => name.replace(/(?!^)[A-Z]/g, ' $&')

export const uncapitalize = <T extends string>(text: T) =>
  (text.charAt(0).toLowerCase() + text.slice(1)) as Uncapitalize<T>

/** Considers only the first letter, not the pronunciation. */
export const indefiniteArticle = (word: string) => (/^[aeiou]/i.test(word) ? 'an' : 'a')

export function withIndefiniteArticle(word: string, { uppercase = false } = {}) {
  const text = `${indefiniteArticle(word)} ${word}`
  return uppercase ? capitalize(text) : text
}
