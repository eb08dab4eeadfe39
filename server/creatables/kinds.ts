import { randomUUID } from 'node:crypto'
import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import type { Table } from '../data/table.ts'
import { refuse } from '../refusal.ts'
import { isSameOwner } from './owners.ts'

/** Coins in a new wallet, since there is no way to buy any. */
const STARTING_COINS = 1000n
/** Maximum length of an emoji, in characters: that of a picture's UUID. No combined Unicode emoji is longer. */
const LONGEST_EMOJI = 36

/**
 * Everything that accounts and groups create, keyed by its name in the protocol. The names of its fields, permissions
 * and events are derived from this name.
 * `start` sets the fields of a new entity that only the server may set; `check` throws if an entity can't be stored.
 */
export const kinds = {
  Asset: {
    table: 'assets',
    Id: P.Id.AssetId,
    List: P.Asset.Assets,
    Event: P.Asset.AssetEvent,
    start(asset: P.Asset.Asset) {
      asset.uuid = new P.Asset.AssetUuid(randomUUID())
    },
  },
  Catalog: { table: 'catalogs', Id: P.Id.CatalogId, List: P.Commerce.Catalogs, Event: P.Commerce.CatalogEvent },
  Creation: { table: 'creations', Id: P.Id.CreationId, List: P.Creation.Creations, Event: P.Creation.CreationEvent },
  Emoji: {
    table: 'emojis',
    Id: P.Id.EmojiId,
    List: P.Emoji.Emojis,
    Event: P.Emoji.EmojiEvent,
    check(emoji: P.Emoji.Emoji) {
      const length = emoji.kind?.value.value.length ?? 0
      if (!length || length > LONGEST_EMOJI)
        throw refuse.usage('An emoji must be a single emoji character or a picture')
    },
  },
  Gallery: { table: 'galleries', Id: P.Id.GalleryId, List: P.Asset.Galleries, Event: P.Asset.GalleryEvent },
  Library: {
    table: 'libraries',
    Id: P.Id.LibraryId,
    List: P.Commerce.Libraries,
    Event: P.Commerce.LibraryEvent,
    start(library: P.Commerce.Library) {
      library.licenses = undefined
    },
  },
  Order: { table: 'orders', Id: P.Id.OrderId, List: P.Commerce.Orders, Event: P.Commerce.OrderEvent },
  Product: {
    table: 'products',
    Id: P.Id.ProductId,
    List: P.Product.Products,
    Event: P.Product.ProductEvent,
    check(product: P.Product.Product, { data }: Call) {
      if (!product.kind?.IsOfKind('CreationId')) return
      const creation = data.creations.get(product.kind.value.value)
      if (!creation) throw refuse.notFound('No such creation')
      if (!isSameOwner(creation.creator, product.creator))
        throw refuse.unauthorized('Only the owner of a creation can sell it')
    },
  },
  Reactables: {
    table: 'reactables',
    Id: P.Id.ReactablesId,
    List: P.Reaction.ReactablesList,
    Event: P.Reaction.ReactablesEvent,
  },
  Wallet: {
    table: 'wallets',
    Id: P.Id.WalletId,
    List: P.Commerce.Wallets,
    Event: P.Commerce.WalletEvent,
    start(wallet: P.Commerce.Wallet) {
      wallet.coins = new P.Common.Coins(STARTING_COINS)
    },
  },
} as const

type Kinds = typeof kinds
export type Kind = keyof Kinds
export type ListOf<K extends Kind> = InstanceType<Kinds[K]['List']>
export type EventOf<K extends Kind> = InstanceType<Kinds[K]['Event']>
export type ChangeOf<K extends Kind> = NonNullable<EventOf<K>['change']>
export type RecordOf<K extends Kind> = ListOf<K>['values'][number]

/** Fields that the records of all kinds have in common. */
export interface Creatable extends P.TorvelRuntime.Type {
  id?: P.Data.ValueId
  creator?: P.Auth.Creator
  created?: P.Torvel.SecondClock
  state?: P.Common.State | P.Commerce.OrderState
  visibility?: P.Common.Visibility
  attachments?: P.Attachment.Attachments
}

export const tableOf = ({ data }: Pick<Call, 'data'>, kind: Kind) =>
  data[kinds[kind].table] as unknown as Table<number, Creatable>
