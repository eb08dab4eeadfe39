import type * as P from '#protocol'
import { idValues } from '../util/ids.ts'
import { uncapitalize } from '../util/text.ts'
import { applyEntryChange } from './entity.ts'

/** Names of the owner's ID sets, keyed by the kind of change. */
const SETS = {
  AssetIds: 'assetIds',
  CatalogIds: 'catalogIds',
  CreationIds: 'experienceIds',
  CreationListIds: 'experienceListIds',
  EmojiIds: 'emojiIds',
  GalleryIds: 'galleryIds',
  OrderIds: 'orderIds',
  ProductIds: 'productIds',
  ReactablesIds: 'reactablesIds',
  WalletIds: 'walletIds',
  // The product doesn't use an owner's IDs of these kinds.
  LibraryIds: null,
  DocumentIds: null,
  KitIds: null,
  NotebookIds: null,
  TagListIds: null,
  TaskListIds: null,
} as const satisfies Record<P.Creatable.CreatablesChange['is'], string | null>
type Kind = keyof typeof SETS
type SetName = NonNullable<(typeof SETS)[Kind]>

/** IDs of the entities that an account or a group has created. */
export interface CreatableIds extends Record<SetName, Set<number>> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the table
export class CreatableIds {
  constructor(record?: P.Creatable.Creatables) {
    for (const [kind, name] of Object.entries(SETS) as [Kind, SetName | null][])
      if (name) this[name] = new Set(idValues(record?.[uncapitalize(kind)]))
  }
  applyEntryChange(ids: Set<number>, change: P.Common.EntryChange) {
    applyEntryChange(ids, change)
  }
  applyChange(change: P.Creatable.CreatablesChange) {
    const name = SETS[change.is]
    if (name) this.applyEntryChange(this[name], change.value)
  }
}
