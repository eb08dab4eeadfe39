import type * as P from '#protocol'
import { assertIsQualifiedEmoji, Emoji } from '../../model/creatables/emoji.ts'
import type { Owner } from '../../model/owner.ts'
import { unbuilt } from '../../unbuilt.ts'
import type { AnyId } from '../../util/ids.ts'
import { entityStore } from '../core.ts'

export const MAX_RECENT_EMOJIS = 32

interface NewEmoji {
  /** The character itself, or the picture that stands for it. */
  kind: string | P.Common.Uuid
  codeName: string
  name: string
  visibility?: P.Common.Visibility
}

export function emojiStorePart() {
  const { map: emojis, ops } = entityStore('Emoji', { check: assertIsQualifiedEmoji, model: Emoji, create: 'store' })
  const changeEmoji: (id: AnyId, change: P.Emoji.EmojiChange) => Promise<P.Emoji.EmojiEvent> = unbuilt
  const createEmoji: (owner: Owner, fields: NewEmoji) => Promise<P.Id.EmojiId> = unbuilt
  const requestEmoji: (id: AnyId) => Promise<Emoji | null> = unbuilt
  const requestEmojis: (ids: Iterable<AnyId>) => Promise<Emoji[]> = unbuilt
  const addRecentEmoji: (id: AnyId) => Promise<void> = unbuilt
  return { emojis, ...ops, changeEmoji, createEmoji, requestEmoji, requestEmojis, addRecentEmoji }
}
