import groups from 'unicode-emoji-json/data-by-group.json' with { type: 'json' }
import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import { byAccount } from './people.ts'

/** Names of the standard emoji sets and their Unicode groups, keyed by the set IDs that clients know. */
const sets = {
  2: ['Smileys', 'Smileys & Emotion'],
  3: ['Symbols', 'Symbols'],
  4: ['Objects', 'Objects'],
  5: ['People', 'People & Body'],
  6: ['Nature', 'Animals & Nature'],
  7: ['Food and drink', 'Food & Drink'],
  8: ['Activities', 'Activities'],
  9: ['Travel', 'Travel & Places'],
  10: ['Flags', 'Flags'],
} as const

/** Latest version of emojis to include. Many computers have no fonts for later ones. */
const LATEST_VERSION = 15

/** Stores the standard emojis and their sets, and returns the id of each emoji. */
export function addEmojis(call: Call) {
  const { data } = call
  const ids = new Map<string, P.Id.EmojiId>()
  const shared = {
    creator: byAccount(call),
    created: call.now,
    state: P.Common.State.Active(),
    visibility: P.Common.Visibility.Public(),
  }
  for (const [name, unicodeGroup] of Object.values(sets)) {
    const emojis = groups.find(group => group.name === unicodeGroup)!.emojis
    const held = emojis.filter(emoji => Number(emoji.emoji_version) <= LATEST_VERSION)
    for (const { emoji, name, slug } of held) {
      const id = new P.Id.EmojiId(data.nextId('Emoji'))
      const kind = P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString(emoji))
      const texts = { name: new P.Common.Name(name), codename: new P.Common.Codename(slug) }
      data.emojis.put(id.value, new P.Emoji.Emoji({ id, kind, ...texts, ...shared }))
      ids.set(emoji, id)
    }
    const id = new P.Id.ReactablesId(data.nextId('Reactables', Number(Object.keys(sets)[0])))
    const emojiIds = new P.Id.EmojiIds(held.map(({ emoji }) => ids.get(emoji)!))
    data.reactables.put(id.value, new P.Reaction.Reactables({ id, name: new P.Common.Name(name), emojiIds, ...shared }))
  }
  return ids
}
