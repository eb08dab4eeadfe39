import * as P from '#protocol'
import { refuse } from './refusal.ts'

/** Maximum number of nested levels. Deeper texts couldn't be read as a part of a larger record, such as a baseline. */
const MAX_LEVELS = 100
const MAX_CHARACTERS = 100_000
/** Maximum length of a name. It is shorter, since a page shows names in many places and lays them all out at once. */
const MAX_NAME_CHARACTERS = 1000
/**
 * Maximum number of parts. A paragraph, a link or a list item consists of several, and slows clients down even if it is
 * empty.
 */
const MAX_PARTS = 50_000
/**
 * Matches too many accents, skin tones or invisible characters on one letter. A browser takes minutes to lay out
 * thousands of them.
 */
const STACKED_ACCENTS = /[\p{M}\p{Grapheme_Extend}\p{Emoji_Modifier}\p{Default_Ignorable_Code_Point}]{51}/u

const { Element, ElementKind, Elements, FontName, Mention, TableRow, TableRows, Url } = P.Display
const { TorvelString } = P.TorvelRuntime

const tooManyAccents = () => refuse.withUserMessage('This text has too many accents on one letter.')

/** Calls `visit` with every part of a value and with its level in the rich text. */
function walk(part: unknown, visit: (part: unknown, level: number) => void, level = 0) {
  if (part instanceof Element || part instanceof TableRow || part instanceof TableRows) level++
  visit(part, level)
  if (typeof part !== 'object' || !part || part instanceof Uint8Array) return
  for (const inner of Object.values(part)) walk(inner, visit, level)
}

/**
 * Throws if a value, such as a message or a profile, is too long, is nested too deeply or has too many accents on one
 * letter.
 */
export function checkTexts(value: P.TorvelRuntime.Type) {
  let characters = 0
  let parts = 0
  /** The visible text of all parts together, since accents on one letter may be spread across links and formats. */
  let shown = ''
  walk(value, (part, level) => {
    if (typeof part === 'string') characters += part.length
    else if (typeof part === 'object') parts++
    if (level > MAX_LEVELS)
      throw refuse.withUserMessage(`This text is nested too deeply. The limit is ${MAX_LEVELS} levels.`)
    if (parts > MAX_PARTS)
      throw refuse.withUserMessage('This text is too long. It has too many paragraphs, links or other parts.')
    if (characters > MAX_CHARACTERS)
      throw refuse.withUserMessage(
        `This text is too long. The limit is ${MAX_CHARACTERS.toLocaleString('en')} characters.`,
      )
    if (typeof part === 'string' && STACKED_ACCENTS.test(part)) throw tooManyAccents()
    if (part instanceof TorvelString && !(part instanceof Url || part instanceof FontName)) shown += part.value
  })
  if (STACKED_ACCENTS.test(shown)) throw tooManyAccents()
}

export function checkName(name: P.Common.Name | undefined) {
  if (!name?.value.trim()) throw refuse.withUserMessage('A name is required.')
  if (name.value.length > MAX_NAME_CHARACTERS)
    throw refuse.withUserMessage(
      `This name is too long. The limit is ${MAX_NAME_CHARACTERS.toLocaleString('en')} characters.`,
    )
}

export function mentionedAccounts(element: P.Display.Element) {
  const accountType = new P.Account.Profile().Id()
  const ids = new Set<number>()
  walk(element, part => {
    if (part instanceof Mention && part.typeId?.value === accountType && part.entityId) ids.add(part.entityId.value)
  })
  return [...ids]
}

/** Returns an empty text that replaces a hidden one, since clients reject messages without a text. */
export const emptyText = () =>
  new Element({ kind: ElementKind.Root(new Elements([new Element({ kind: ElementKind.Block(new Elements()) })])) })

/** Returns a copy in which every rich text is empty. */
export function withoutTexts<T>(part: T): T {
  if (part instanceof Element) return emptyText() as T
  if (Array.isArray(part)) return part.map(withoutTexts) as T
  if (typeof part !== 'object' || !part || part instanceof Uint8Array) return part
  const inner = Object.entries(part).map(([name, value]) => [name, withoutTexts(value)])
  return Object.assign(Object.create(Object.getPrototypeOf(part)), Object.fromEntries(inner))
}
