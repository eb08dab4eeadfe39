import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'
import type { AnyId } from '../../util/ids.ts'

export type AccountReaction = [accountId: number, date: Date]

/** For each emoji who reacted with it, and when. */
export class EntityReactions {
  emojiReactions = new Map<number, AccountReaction[]>()
  constructor(reactions?: P.Reaction.Reactions) {
    if (reactions) unbuilt()
  }
  addEmojiReaction(_emojiId: AnyId, _accountId: AnyId, _date: Date): void {
    unbuilt()
  }
  ensureEmojiReaction(_emojiId: AnyId): AccountReaction[] {
    return unbuilt()
  }
  removeEmojiReaction(_emojiId: AnyId, _accountId: AnyId): void {
    unbuilt()
  }
  applyReactionChange(_reaction: P.Reaction.Reaction, _change: P.Reaction.ReactionChange): void {
    unbuilt()
  }
}
