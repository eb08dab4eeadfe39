import type { SetMap } from '#client/containers/setMap.ts'
import type { Emoji } from '#client/model/creatables/emoji.ts'
import type { Reactables } from '#client/model/creatables/reactables.ts'
import { unbuilt } from '../../unbuilt.ts'

export const RECENT = 'recent'
/** What the user chose lately, or a set of emojis. */
export type SectionKey = typeof RECENT | Reactables

export const reactablesSectionClass = (id: typeof RECENT | number) => `reactables-selector-section--${id}`

/** The recent ones are there whatever is searched; a set without a match is left out. */
export const emojiSections: (input: {
  recent: readonly (Emoji | null)[]
  packs: readonly { reactables: Reactables; emojis: readonly (Emoji | null)[] }[]
  search: string
}) => SetMap<SectionKey, Emoji> = unbuilt
