import type * as P from '#protocol'
import { fromSecondClock } from '../../util/dates.ts'
import { type AnyId, idValue } from '../../util/ids.ts'

export type AccountReaction = [accountId: number, date: Date]

/** The reactions to an entity, keyed by emoji ID. */
export class EntityReactions {
  emojiReactions = new Map<number, AccountReaction[]>()
  constructor(reactions?: P.Reaction.Reactions) {
    for (const [reaction, times] of reactions ?? [])
      for (const [accountId, time] of times) this.addEmojiReaction(reaction.value, accountId, fromSecondClock(time))
  }
  addEmojiReaction(emojiId: AnyId, accountId: AnyId, date: Date) {
    const list = this.ensureEmojiReaction(emojiId)
    const at = list.findIndex(([id]) => id === idValue(accountId))
    list.splice(at < 0 ? list.length : at, 1, [idValue(accountId), date])
  }
  ensureEmojiReaction(emojiId: AnyId): AccountReaction[] {
    const id = idValue(emojiId)
    if (!this.emojiReactions.has(id)) this.emojiReactions.set(id, [])
    return this.emojiReactions.get(id)!
  }
  removeEmojiReaction(emojiId: AnyId, accountId: AnyId) {
    const list = this.emojiReactions.get(idValue(emojiId))
    const at = list?.findIndex(([id]) => id === idValue(accountId)) ?? -1
    if (at >= 0) list!.splice(at, 1)
    if (list?.length === 0) this.emojiReactions.delete(idValue(emojiId))
  }
  applyReactionChange(reaction: P.Reaction.Reaction, change: P.Reaction.ReactionChange) {
    change.Match({
      Insert: ({ accountId, time }) => this.addEmojiReaction(reaction.value, accountId, fromSecondClock(time)),
      Remove: accountId => this.removeEmojiReaction(reaction.value, accountId),
    })
  }
}
