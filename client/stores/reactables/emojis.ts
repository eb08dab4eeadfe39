import * as P from '#protocol'
import { getRequester } from '../../identity/requester.ts'
import { assertIsQualifiedEmoji, Emoji } from '../../model/creatables/emoji.ts'
import { creatorOf, type Owner } from '../../model/owner.ts'
import { BoundaryBuilder } from '../../requests/boundary.ts'
import { singleFlight } from '../../requests/singleFlight.ts'
import { LocatedError } from '../../util/errors.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { isEmoji } from '../../util/text.ts'
import { useAccountStore } from '../account.ts'
import { creatableRequest, entityStore, requireIdAndChange, setAll } from '../entityStore.ts'
import { read } from '../../requests/retry.ts'

export const MAX_RECENT_EMOJIS = 32

interface NewEmoji {
  /** The emoji character, or the ID of a picture for a custom emoji. */
  kind: string | P.Common.Uuid
  codeName: string
  name: string
  visibility?: P.Common.Visibility
}

function toEmojiKind(kind: NewEmoji['kind']) {
  if (typeof kind !== 'string') return P.Emoji.EmojiKind.Asset(kind)
  if (!isEmoji(kind)) throw new LocatedError('Emoji/createEmoji', 'Emoji code is not an emoji.')
  return P.Emoji.EmojiKind.Code(new P.TorvelRuntime.TorvelString(kind))
}

export function emojiStorePart() {
  const { map: emojis, ops } = entityStore('Emoji', { check: assertIsQualifiedEmoji, model: Emoji, create: 'store' })

  async function changeEmoji(id: AnyId, change: P.Emoji.EmojiChange): Promise<P.Emoji.EmojiEvent> {
    const emojiId = new P.Id.EmojiId(idValue(id))
    const input = new P.Emoji.ChangeEmojiInput({ change, emojiId, requester: getRequester() })
    const event = await P.EmojiChangeEmoji(input)
    const changed = requireIdAndChange(event, 'emojiId', 'Reactables/changeEmoji')
    ops.applyEmojiChange(changed.id, changed.change)
    return event
  }
  async function createEmoji(owner: Owner, { codeName, kind, name, visibility }: NewEmoji): Promise<P.Id.EmojiId> {
    const record = new P.Emoji.Emoji({
      codename: new P.Common.Codename(codeName),
      creator: creatorOf(owner),
      kind: toEmojiKind(kind),
      name: new P.Common.Name(name),
      state: P.Common.State.Active(),
      visibility: visibility ?? P.Common.Visibility.Public(),
    })
    const { emojiId } = await changeEmoji(0, P.Emoji.EmojiChange.Create(record))
    if (!emojiId) throw new LocatedError('Reactables/createEmoji', 'No emoji id returned.')
    return emojiId
  }

  const ask = async (boundary: P.Data.Boundary) =>
    setAll((await read(P.EmojiGetEmojis, creatableRequest(boundary))).values, ops.setEmoji, 'stop')
  const requestOnce = singleFlight(async (id: number) => (await ask(BoundaryBuilder.At(id)))[0] ?? null)
  const requestEmoji = async (id: AnyId): Promise<Emoji | null> => ops.getEmoji(id) ?? requestOnce(idValue(id))
  const requestEmojis = (ids: Iterable<AnyId>): Promise<Emoji[]> => ask(BoundaryBuilder.Random(ids))

  /** Adds an emoji to the front of the recent ones. Earlier uses keep their places while there is room. */
  async function addRecentEmoji(id: AnyId): Promise<void> {
    const { activeAccount, updateAccount } = useAccountStore()
    if (!activeAccount) return console.debug(new LocatedError('Reactables/addRecentEmoji', 'No active account.'))
    const recent = [idValue(id), ...activeAccount.recentEmojiIds]
    // Remove the oldest repeated emoji first, so that an emoji that is used often doesn't displace others.
    const isRepeat = (other: number, at: number) => recent.indexOf(other) < at
    if (recent.length > MAX_RECENT_EMOJIS) recent.splice(recent.findLastIndex(isRepeat), 1)
    const ids = recent.slice(0, MAX_RECENT_EMOJIS).map(emojiId => new P.Id.EmojiId(emojiId))
    await updateAccount(P.Account.AccountChange.RecentEmojiIds(new P.Account.RecentEmojiIds(ids)))
  }
  return { emojis, ...ops, changeEmoji, createEmoji, requestEmoji, requestEmojis, addRecentEmoji }
}
