import { defineStore } from 'pinia'
import * as P from '#protocol'
import type { Emoji } from '../model/creatables/emoji.ts'
import { assertIsQualifiedReactables, Reactables } from '../model/creatables/reactables.ts'
import { creatorOf, type Owner } from '../model/owner.ts'
import { BoundaryBuilder } from '../requests/boundary.ts'
import { getRequester } from '../identity/requester.ts'
import { LocatedError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { pick } from '../util/lists.ts'
import { creatableRequest, entityStore, getOrRequest, requireIdAndChange, setAll } from './entityStore.ts'
import { read } from '../requests/retry.ts'
import { emojiStorePart } from './reactables/emojis.ts'
import { STANDARD_REACTABLES_IDS } from './reactables/standard.ts'
import { registerReset } from './resetStores.ts'

/** Returns one set for an ID, or an array of sets for an array of IDs. */
interface ReactablesRequest {
  (id: AnyId): Promise<Reactables>
  (ids: AnyId[]): Promise<Reactables[]>
}
const oneOrMany = (
  one: (id: AnyId) => Promise<Reactables>,
  many: (ids: AnyId[]) => Promise<Reactables[]>,
): ReactablesRequest => ((ids: AnyId | AnyId[]) => (Array.isArray(ids) ? many(ids) : one(ids))) as ReactablesRequest

/** Emojis, and the sets that contain them. */
export const useReactablesStore = defineStore('reactables', () => {
  const emojiPart = emojiStorePart()
  const { map: reactablesMap, ops } = entityStore('Reactables', {
    check: assertIsQualifiedReactables,
    model: Reactables,
    create: 'drop',
  })
  /** Returns the loaded emojis of a set, in the set's order. */
  const getEmojisForReactables = (id: AnyId): Map<number, Emoji> =>
    pick(emojiPart.emojis, ops.getReactables(id)?.emojiIds ?? [])

  async function send(id: AnyId, change: P.Reaction.ReactablesChange, location: string) {
    const reactablesId = new P.Id.ReactablesId(idValue(id))
    const input = new P.Reaction.ChangeReactablesInput({ change, reactablesId, requester: getRequester() })
    return requireIdAndChange(await P.ReactionChangeReactables(input), 'reactablesId', location)
  }
  async function changeReactables(id: AnyId, change: P.Reaction.ReactablesChange): Promise<void> {
    const changed = await send(id, change, 'Reactables/chagneReactables')
    ops.applyReactablesChange(changed.id, changed.change)
  }
  /** Creates a set and returns its ID. The store holds the set only after a request for it. */
  async function createReactables(
    owner: Owner,
    name: string,
    description: string,
    visibility: P.Common.Visibility,
    { onCreate }: { onCreate?(id: number): void | Promise<void> } = {},
  ): Promise<number> {
    const record = new P.Reaction.Reactables({
      creator: creatorOf(owner),
      description: new P.Common.Description(description),
      emojiIds: new P.Id.EmojiIds(),
      name: new P.Common.Name(name),
      state: P.Common.State.Active(),
      visibility,
    })
    const { id, change } = await send(0, P.Reaction.ReactablesChange.Create(record), 'Reactables/createReactables')
    await onCreate?.(id.value)
    ops.applyReactablesChange(id, change)
    return id.value
  }

  async function requestMany(ids: AnyId[]) {
    const { values } = await read(P.ReactionGetReactables, creatableRequest(BoundaryBuilder.Random(ids)))
    return setAll(values, ops.setReactables, 'stop')
  }
  async function requestOne(id: AnyId) {
    const [found] = await requestMany([id])
    if (!found) throw new LocatedError('Reactables/requestReactables', 'No reactables returned.')
    return found
  }
  const ensureMany = (ids: AnyId[]) => getOrRequest(ids, ops.getReactables, requestMany)
  const requestReactables = oneOrMany(requestOne, requestMany)
  const ensureReactables = oneOrMany(async id => ops.getReactables(id) ?? requestOne(id), ensureMany)
  async function ensureReactablesAndEmojis(ids: AnyId | AnyId[]): Promise<void> {
    const sets = await ensureMany([ids].flat())
    const missing = new Set(sets.flatMap(({ emojiIds }) => [...emojiIds].filter(id => !emojiPart.getEmoji(id))))
    if (missing.size) await emojiPart.requestEmojis(missing)
  }
  const ensureStandardLibrary = (): Promise<void> => ensureReactablesAndEmojis(STANDARD_REACTABLES_IDS)

  function $reset() {
    emojiPart.emojis.clear()
    reactablesMap.clear()
  }
  return {
    ...emojiPart,
    reactablesMap,
    ...ops,
    getEmojisForReactables,
    changeReactables,
    createReactables,
    ensureReactables,
    ensureReactablesAndEmojis,
    ensureStandardLibrary,
    requestReactables,
    $reset,
  }
})

registerReset('newSession', useReactablesStore)
