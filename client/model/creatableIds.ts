import type * as P from '#protocol'
import { idValues } from '../util/ids.ts'
import { applyEntryChange } from './core.ts'

/** The owner's sets, and where the record and its changes name them differently. */
const SETS = {
  assetIds: 'assetIds',
  catalogIds: 'catalogIds',
  experienceIds: 'creationIds',
  experienceListIds: 'creationListIds',
  emojiIds: 'emojiIds',
  galleryIds: 'galleryIds',
  orderIds: 'orderIds',
  productIds: 'productIds',
  reactablesIds: 'reactablesIds',
  walletIds: 'walletIds',
} as const
type SetName = keyof typeof SETS
const NAMES = Object.keys(SETS) as SetName[]

/** The ids of what an account or a group has created. */
export interface CreatableIds extends Record<SetName, Set<number>> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members come from the table
export class CreatableIds {
  constructor(record?: P.Creatable.Creatables) {
    for (const name of NAMES) this[name] = new Set(idValues(record?.[SETS[name]]))
  }
  applyEntryChange(ids: Set<number>, change: P.Common.EntryChange) {
    applyEntryChange(ids, change)
  }
  applyChange(change: P.Creatable.CreatablesChange) {
    const name = NAMES.find(set => SETS[set].toLowerCase() === change.is.toLowerCase())
    if (name) this.applyEntryChange(this[name], change.value)
  }
}
