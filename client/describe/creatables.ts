import type * as P from '#protocol'
import { type CreatableKind, readCreatableEvent } from '../model/creatableKinds.ts'
import type { Owner } from '../model/owner.ts'
import type { AnyId } from '../util/ids.ts'
import { type EventDescription, LACKING_DATA_DESCRIPTION } from './description.ts'
import {
  describeAssetChange,
  describeCatalogChange,
  describeCreationChange,
  describeCreationListChange,
  describeEmojiChange,
  describeGalleryChange,
  describeLibraryChange,
  describeOrderChange,
  describeProductChange,
  describeReactablesChange,
  describeWalletChange,
} from './entities.ts'
import { EventHeading } from './headings.ts'
import { describeAddedOrRemoved } from './sentences.ts'

const BUILDERS: Record<CreatableKind, (change: any, owner: Owner, id: AnyId) => Promise<EventDescription>> = {
  Asset: describeAssetChange,
  Catalog: describeCatalogChange,
  Creation: describeCreationChange,
  CreationList: describeCreationListChange,
  Emoji: describeEmojiChange,
  Gallery: describeGalleryChange,
  Library: describeLibraryChange,
  Order: describeOrderChange,
  Product: describeProductChange,
  Reactables: describeReactablesChange,
  Wallet: describeWalletChange,
}

export async function describeCreatableChange(
  event: P.Creatable.CreatableEvent,
  owner?: Owner | null,
): Promise<EventDescription> {
  const { row, id, change } = readCreatableEvent(event) ?? {}
  if (!row || id == null || !change || !owner) return LACKING_DATA_DESCRIPTION
  return BUILDERS[row.kind](change, owner, id)
}

export async function describeCreatablesChange(
  change: P.Creatable.CreatablesChange,
  owner?: Owner | null,
): Promise<EventDescription> {
  if (change.is === 'TaskListIds') return LACKING_DATA_DESCRIPTION
  const kind = change.is.slice(0, -'Ids'.length) as CreatableKind
  const term = EventHeading[`${kind}Added`].slice(0, -' Added'.length)
  return describeAddedOrRemoved(`${kind}Added`, `${kind}Removed`, change.value, term, owner)
}
