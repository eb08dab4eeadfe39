import * as P from '#protocol'
import { change } from '../creatables/change.ts'
import { find } from '../creatables/find.ts'
import type { ChangeOf, Kind } from '../creatables/kinds.ts'
import { requireOwnerPermission, libraryOf } from '../creatables/owners.ts'
import { stamp } from './events.ts'
import type { Call, Handlers } from './handler.ts'
import { fieldOf } from './setField.ts'

const get =
  <K extends Kind>(kind: K) =>
  (input: P.Auth.CreatableRequest, call: Call) =>
    find(kind, input, call)

type ChangeInput<K extends Kind> = { change?: ChangeOf<K> } & { [Id in `${Uncapitalize<K>}Id`]?: P.Data.ValueId }

const changing =
  <K extends Kind>(kind: K) =>
  (input: ChangeInput<K>, call: Call) => {
    const id = input[`${fieldOf(kind)}Id` as keyof ChangeInput<K>] as P.Data.ValueId | undefined
    return change(call, kind, id?.value ?? 0, input.change)
  }

/** Calls for everything that accounts and groups create and own. All kinds are read and changed in the same way. */
export const creatableCalls = {
  AssetGetAssets: get('Asset'),
  AssetChangeAsset: changing('Asset'),
  AssetGetGalleries: get('Gallery'),
  AssetChangeGallery: changing('Gallery'),
  CommerceGetCatalogs: get('Catalog'),
  CommerceChangeCatalog: changing('Catalog'),
  CommerceGetLibraries: get('Library'),
  CommerceGetWallets: get('Wallet'),
  CommerceChangeWallet: changing('Wallet'),
  CreationChangeCreation: changing('Creation'),
  EmojiGetEmojis: get('Emoji'),
  EmojiChangeEmoji: changing('Emoji'),
  ProductGetProducts: get('Product'),
  ProductChangeProduct: changing('Product'),
  ReactionGetReactables: get('Reactables'),
  ReactionChangeReactables: changing('Reactables'),

  /**
   * Creates or changes a library. If the owner already has one, returns it instead of creating another, which would
   * hide the contents of the first.
   */
  CommerceChangeLibrary(input, call) {
    const owner = input.change?.IsOfKind('Create') ? input.change.value.creator : undefined
    const library = owner && libraryOf(call, owner)
    if (!library) return changing('Library')(input, call)
    requireOwnerPermission(call, owner, 'LibraryCreate')
    const change = P.Commerce.LibraryChange.Create(library)
    return new P.Commerce.LibraryEvent({ creator: owner, libraryId: library.id, change, ...stamp(call) })
  },

  /** An empty list of IDs requests all public creations. */
  CreationGetCreations(input, call) {
    const { boundary } = input
    if (boundary?.IsOfKind('Random') && !boundary.value.values.length) input.boundary = P.Data.Boundary.All()
    return find('Creation', input, call)
  },
} satisfies Partial<Handlers>
