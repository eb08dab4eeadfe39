import * as P from '#protocol'
import { creatableCalls } from '../calls/creatables.ts'
import type { Call } from '../calls/handler.ts'
import { orderCalls } from '../calls/orders.ts'
import { byAccount, type SeededAccounts, colorOf } from './people.ts'
import { addPicture, landscape } from './pictures.ts'
import { catalog, experiences, features } from './story/market.ts'

const { Coins, Description, EntryChange, Name, State, Visibility } = P.Common
const { CatalogChange, ChangeCatalogInput, ChangeLibraryInput, ChangeOrderInput, ChangeWalletInput } = P.Commerce
const { LibraryChange, OrderChange, WalletChange } = P.Commerce

const onOffer = (call: Call, name: string, about: string) => ({
  creator: byAccount(call),
  name: new Name(name),
  description: new Description(about),
  state: State.Active(),
  visibility: Visibility.Public(),
})

/** Creates the experiences, a product for each and a catalog with all products. Also buys the first one for Jonas. */
export function addMarket({ callAs, systemCall }: SeededAccounts) {
  const products = experiences.map(({ name, caption, about, maker, price, color, scene }) => {
    const call = callAs(maker, '20 10:00')
    const shared = onOffer(call, name, about)
    const creation = new P.Creation.Creation({
      ...shared,
      caption: new P.TorvelRuntime.TorvelString(caption),
      picture: addPicture(call, shared.creator, `${name}, picture`, landscape(scene, 400)),
      cover: addPicture(call, shared.creator, `${name}, cover`, landscape(scene)),
      coverColor: colorOf(color),
      ageRange: new P.Product.AgeRange({ min: new P.Product.MinAge(6) }),
      releaseStatus: P.Product.ReleaseStatus.Released(),
    })
    const change = P.Creation.CreationChange.Create(creation)
    const { creationId } = creatableCalls.CreationChangeCreation(new P.Creation.ChangeCreationInput({ change }), call)

    const kind = P.Product.ProductKind.CreationId(creationId!)
    const product = new P.Product.Product({ ...shared, kind, price: new Coins(price) })
    const input = new P.Product.ChangeProductInput({ change: P.Product.ProductChange.Create(product) })
    return creatableCalls.ProductChangeProduct(input, call).productId!
  })

  const change = CatalogChange.Create(new P.Commerce.Catalog(onOffer(systemCall, catalog.name, catalog.about)))
  const { catalogId } = creatableCalls.CommerceChangeCatalog(new ChangeCatalogInput({ change }), systemCall)
  for (const id of products) {
    const change = CatalogChange.ProductIds(EntryChange.Insert(id))
    creatableCalls.CommerceChangeCatalog(new ChangeCatalogInput({ catalogId, change }), systemCall)
  }
  order(callAs('jonas', '10 18:00'), products[0]!)
}

function order(call: Call, productId: P.Id.ProductId) {
  const creator = byAccount(call)
  const library = LibraryChange.Create(new P.Commerce.Library({ creator }))
  const wallet = WalletChange.Create(
    new P.Commerce.Wallet({ creator, name: new Name('Wallet'), state: State.Active() }),
  )
  const { libraryId } = creatableCalls.CommerceChangeLibrary(new ChangeLibraryInput({ change: library }), call)
  const { walletId } = creatableCalls.CommerceChangeWallet(new ChangeWalletInput({ change: wallet }), call)
  const change = OrderChange.Create(new P.Commerce.Order({ creator, libraryId, walletId, productId }))
  orderCalls.CommerceChangeOrder(new ChangeOrderInput({ change }), call)
}

export function addFeatures({ data, caller }: Call) {
  for (const { id, name, about, state } of features) {
    const feature = new P.Feature.Feature({
      id: new P.Id.FeatureId(id),
      accountId: new P.Id.AccountId(caller().accountId),
      name: new Name(name),
      description: new Description(about),
      state: P.Feature.State[state](),
    })
    data.features.put(id, feature)
  }
}
