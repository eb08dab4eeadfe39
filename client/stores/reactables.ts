import { defineStore } from 'pinia'
import type * as P from '#protocol'
import type { Emoji } from '../model/creatables/emoji.ts'
import { assertIsQualifiedReactables, Reactables } from '../model/creatables/reactables.ts'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { entityStore } from './core.ts'
import { emojiStorePart } from './reactables/emojis.ts'

/** For one id the set itself, for a list a list. */
interface ReactablesRequest {
  (id: AnyId): Promise<Reactables>
  (ids: AnyId[]): Promise<Reactables[]>
}

/** Emoji, and the sets in which they come. */
export const useReactablesStore = defineStore('reactables', () => {
  const emojiPart = emojiStorePart()
  const { map: reactablesMap, ops } = entityStore('Reactables', {
    check: assertIsQualifiedReactables,
    model: Reactables,
    create: 'drop',
  })
  const getEmojisForReactables: (id: AnyId) => Map<number, Emoji> = unbuilt
  const changeReactables: (id: AnyId, change: P.Reaction.ReactablesChange) => Promise<void> = unbuilt
  const createReactables: (
    owner: Owner,
    name: string,
    description: string,
    visibility: P.Common.Visibility,
    options?: { onCreate?(id: number): void | Promise<void> },
  ) => Promise<number> = unbuilt
  const ensureReactables: ReactablesRequest = unbuilt
  const ensureReactablesAndEmojis: (ids: AnyId | AnyId[]) => Promise<void> = unbuilt
  const ensureStandardLibrary: () => Promise<void> = unbuilt
  const requestReactables: ReactablesRequest = unbuilt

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
