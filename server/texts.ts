import * as P from '#protocol'
import { refuse } from './refusal.ts'

/** Deeper texts couldn't be read again as a part of a larger record, such as a baseline. */
const LEVELS = 100
const CHARACTERS = 100_000
/** A name stands in many places of a page, which are all laid out at once. */
const CHARACTERS_OF_NAME = 1000
/** Every paragraph, link or entry of a list is several; an empty one costs its readers as much as a full one. */
const PARTS = 50_000
/** Accents, skin tones and unseen signs on one letter. A browser takes minutes to lay out thousands of them. */
const PILE = /[\p{M}\p{Grapheme_Extend}\p{Emoji_Modifier}\p{Default_Ignorable_Code_Point}]{51}/u

const { Element, ElementKind, Elements, FontName, Mention, TableRow, TableRows, Url } = P.Display
const { TorvelString } = P.TorvelRuntime

const tooManyAccents = () => refuse.told('This has too many accents on one letter.')

/** Shows every part of a value, with the levels of rich text around it. */
function walk(part: unknown, see: (part: unknown, level: number) => void, level = 0) {
  if (part instanceof Element || part instanceof TableRow || part instanceof TableRows) level++
  see(part, level)
  if (typeof part !== 'object' || !part || part instanceof Uint8Array) return
  for (const inner of Object.values(part)) walk(inner, see, level)
}

/** Refuses a value, such as a message or a profile, that is too long, nested too deeply or full of piled accents. */
export function checkTexts(value: P.TorvelRuntime.Type) {
  let characters = 0
  let parts = 0
  /** Accents also pile up across links and formats. */
  let shown = ''
  walk(value, (part, level) => {
    if (typeof part === 'string') characters += part.length
    else if (typeof part === 'object') parts++
    if (level > LEVELS) throw refuse.told(`This is nested too deeply: a text may have ${LEVELS} levels.`)
    if (parts > PARTS) throw refuse.told('This is too long: it has too many paragraphs, links or other parts.')
    if (characters > CHARACTERS)
      throw refuse.told(`This is too long: a text may have ${CHARACTERS.toLocaleString('en')} characters.`)
    if (typeof part === 'string' && PILE.test(part)) throw tooManyAccents()
    if (part instanceof TorvelString && !(part instanceof Url || part instanceof FontName)) shown += part.value
  })
  if (PILE.test(shown)) throw tooManyAccents()
}

export function checkName(name: P.Common.Name | undefined) {
  if (!name?.value.trim()) throw refuse.told('A name is needed.')
  if (name.value.length > CHARACTERS_OF_NAME)
    throw refuse.told(`This name is too long: it may have ${CHARACTERS_OF_NAME.toLocaleString('en')} characters.`)
}

export function mentionedAccounts(element: P.Display.Element) {
  const accountType = new P.Account.Profile().Id()
  const ids = new Set<number>()
  walk(element, part => {
    if (part instanceof Mention && part.typeId?.value === accountType && part.entityId) ids.add(part.entityId.value)
  })
  return [...ids]
}

/** In place of a text that isn't told: clients refuse messages without any. */
export const emptyText = () =>
  new Element({ kind: ElementKind.Root(new Elements([new Element({ kind: ElementKind.Block(new Elements()) })])) })

/** A copy in which every rich text is empty. */
export function withoutTexts<T>(part: T): T {
  if (part instanceof Element) return emptyText() as T
  if (Array.isArray(part)) return part.map(withoutTexts) as T
  if (typeof part !== 'object' || !part || part instanceof Uint8Array) return part
  const inner = Object.entries(part).map(([name, value]) => [name, withoutTexts(value)])
  return Object.assign(Object.create(Object.getPrototypeOf(part)), Object.fromEntries(inner))
}
