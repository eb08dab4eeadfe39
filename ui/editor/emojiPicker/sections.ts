import { SetMap } from '#client/containers/setMap.ts'
import type { Emoji } from '#client/model/creatables/emoji.ts'
import type { Reactables } from '#client/model/creatables/reactables.ts'
import { filterBySearch } from '#client/util/lists.ts'

export const RECENT = 'recent'
/** The recently used emojis, or a set of emojis. */
export type SectionKey = typeof RECENT | Reactables

export const reactablesSectionClass = (id: typeof RECENT | number) => `reactables-selector-section--${id}`

interface Offered {
  recent: readonly (Emoji | null)[]
  packs: readonly { reactables: Reactables; emojis: readonly (Emoji | null)[] }[]
  search: string
}
const known = (emojis: readonly (Emoji | null)[]) => emojis.filter(emoji => emoji !== null)

/** Returns the emojis of each section. A search keeps the recent emojis, and omits sets without a match. */
export function emojiSections({ recent, packs, search }: Offered) {
  const sections = new SetMap<SectionKey, Emoji>()
  for (const emoji of known(recent)) sections.addToSet(RECENT, emoji)
  for (const { reactables, emojis } of packs)
    for (const emoji of filterBySearch(known(emojis), search, ({ name }) => name)) sections.addToSet(reactables, emoji)
  return sections
}
