import { defineStore } from 'pinia'
import { ref } from 'vue'
import type { Order } from '../model/creatables/order.ts'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import { catalogStorePart } from './commerce/catalogs.ts'
import { libraryStorePart } from './commerce/libraries.ts'
import { orderStorePart } from './commerce/orders.ts'
import { productStorePart } from './commerce/products.ts'
import { walletStorePart } from './commerce/wallets.ts'

export interface NewOrder {
  /** Who buys. */
  creatingEntity: Owner
  libraryId: number | null
  productId: number
  walletId: number | null
}

/** What is for sale, and what the user has and pays with. */
export const useCommerceStore = defineStore('commerce', () => {
  const catalogs = catalogStorePart()
  const libraries = libraryStorePart()
  const orders = orderStorePart()
  const products = productStorePart()
  const wallets = walletStorePart()
  const initialized = ref(false)

  /** Loads once what the marketplace shows. */
  const initialize: () => Promise<void> = unbuilt
  /** Creates a library and a wallet for who has none. */
  const placeOrder: (order: NewOrder) => Promise<Order> = unbuilt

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
    placeOrder,
    $reset,
  }
})
