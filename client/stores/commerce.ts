import { defineStore } from 'pinia'
import { ref } from 'vue'
import * as P from '#protocol'
import type { Order } from '../model/creatables/order.ts'
import { creatorOf, type Owner } from '../model/owner.ts'
import { BoundaryBuilder } from '../requests/boundary.ts'
import { getRequester } from '../identity/requester.ts'
import { UserFacingError } from '../util/errors.ts'
import { filterMap } from '../util/lists.ts'
import { catalogStorePart } from './commerce/catalogs.ts'
import { libraryStorePart } from './commerce/libraries.ts'
import { orderStorePart } from './commerce/orders.ts'
import { productStorePart } from './commerce/products.ts'
import { walletStorePart } from './commerce/wallets.ts'
import { setAll } from './entityStore.ts'
import { useExperienceStore } from './experience.ts'
import { changeListeners } from './changeListeners.ts'
import { registerReset } from './resetStores.ts'

interface NewOrder {
  /** The buyer. */
  creatingEntity: Owner
  libraryId: number | null
  productId: number
  walletId: number | null
}

/** Catalogs, products, orders, and the user's libraries and wallets. */
export const useCommerceStore = defineStore('commerce', () => {
  const catalogs = catalogStorePart()
  const libraries = libraryStorePart()
  const orders = orderStorePart()
  const products = productStorePart()
  const wallets = walletStorePart()
  const initialized = ref(false)

  /** Loads the data of the marketplace once. Ignores requests that fail. */
  async function initialize(): Promise<void> {
    if (initialized.value) return
    await load()
    initialized.value = true
  }
  async function load() {
    const all = BoundaryBuilder.All()
    await Promise.allSettled([
      libraries.requestMyLibraries(),
      orders.operations.requestMyOrders(),
      wallets.requestMyWallets(),
      catalogs.askForCatalogs(all).then(({ values }) => setAll(values, catalogs.operations.setCatalog)),
      products.askForProducts(all).then(({ values }) => setAll(values, products.operations.setProduct)),
    ])
    const listed = filterMap(products.operations.products.values(), ({ experienceId }) => experienceId)
    await useExperienceStore().ensureExperiences(listed)
  }
  /** Reloads stored data after an outage. */
  async function refresh(): Promise<void> {
    const held = [...libraries.libraries.keys()]
    if (held.length) await libraries.requestLibraries(held)
    if (initialized.value) await load()
    else if (wallets.wallets.size) await wallets.requestMyWallets()
  }

  /** Places an order. Creates a library or a wallet if the buyer has none. */
  async function placeOrder({ creatingEntity, libraryId, productId, walletId }: NewOrder): Promise<Order> {
    const library = libraryId ?? (await libraries.createLibrary(creatingEntity)).id
    const wallet = walletId ?? (await wallets.createWallet(creatingEntity, 'Wallet'))
    const fail = (message: string, cause: string) => UserFacingError.fromLocation('Commerce/placeOrder', message, cause)
    const product = products.operations.getProduct(productId)
    if (!product)
      throw fail('The product you tried to order could not be found.', `Product with id [${productId}] not found.`)
    const order = new P.Commerce.Order({
      creator: creatorOf(creatingEntity),
      libraryId: new P.Id.LibraryId(library),
      price: product.torvelPrice,
      productId: product.torvelId,
      walletId: new P.Id.WalletId(wallet),
    })
    const { change } = await P.CommerceChangeOrder(
      new P.Commerce.ChangeOrderInput({
        change: P.Commerce.OrderChange.Create(order),
        orderId: new P.Id.OrderId(0),
        requester: getRequester(),
      }),
    )
    if (!change?.IsOfKind('Create'))
      throw fail('Your order could not be placed. Please try again later.', 'No order create event was returned.')
    return orders.operations.setOrder(change.value)
  }

  function $reset() {
    initialized.value = false
    catalogs.operations.catalogs.clear()
    libraries.libraries.clear()
    orders.orders.clear()
    products.operations.products.clear()
    wallets.wallets.clear()
  }
  return {
    ...catalogs.operations,
    ...libraries,
    ...orders.operations,
    ...products.operations,
    ...wallets,
    initialized,
    initialize,
    refresh,
    placeOrder,
    $reset,
  }
})

registerReset('newSession', useCommerceStore)
changeListeners.group.add((_, change) => {
  if (!change.IsOfKind('Library')) return
  const { libraryId, change: libraryChange } = change.value
  if (libraryId && libraryChange) useCommerceStore().applyLibraryChange(libraryId, libraryChange)
})
