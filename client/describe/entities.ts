import type * as P from '#protocol'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import type { EventDescription } from './description.ts'

type Describe<Change> = (change: Change, owner: Owner | null, id: AnyId) => Promise<EventDescription>

export const describeAssetChange: Describe<P.Asset.AssetChange> = unbuilt
export const describeCatalogChange: Describe<P.Commerce.CatalogChange> = unbuilt
export const describeCreationChange: Describe<P.Creation.CreationChange> = unbuilt
export const describeCreationListChange: Describe<P.Creation.CreationListChange> = unbuilt
export const describeEmojiChange: Describe<P.Emoji.EmojiChange> = unbuilt
export const describeGalleryChange: Describe<P.Asset.GalleryChange> = unbuilt
export const describeLibraryChange: Describe<P.Commerce.LibraryChange> = unbuilt
export const describeOrderChange: (change: P.Commerce.OrderChange) => Promise<EventDescription> = unbuilt
export const describeProductChange: Describe<P.Product.ProductChange> = unbuilt
export const describeReactablesChange: Describe<P.Reaction.ReactablesChange> = unbuilt
export const describeWalletChange: Describe<P.Commerce.WalletChange> = unbuilt
