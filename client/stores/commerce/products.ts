import { reactive } from 'vue'
import * as P from '#protocol'
import type { Experience } from '../../model/creatables/experience.ts'
import { assertIsQualifiedProduct, Product } from '../../model/creatables/product.ts'
import type { Owner } from '../../model/owner.ts'
import { getRequester } from '../../session/requester.ts'
import { unbuilt } from '../../unbuilt.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { entityRequests, entityStore } from '../core.ts'

interface NewProduct {
  description?: string
  experience?: Experience | null
  name: string
  /** In whole coins. */
  price: number
  visibility: P.Common.Visibility
}

export function productStorePart() {
  const { map: products, ops } = entityStore('Product', {
    check: assertIsQualifiedProduct,
    model: Product,
    create: 'store',
  })
  /** Filled whenever a product that lists an experience is stored. */
  const experienceIdToProductId = reactive(new Map<number, number>())
  const getProductForExperience = (experienceId: AnyId): Product | null =>
    ops.getProduct(experienceIdToProductId.get(idValue(experienceId)) ?? -1)

  const askForProducts = (boundary: P.Data.Boundary) =>
    P.ProductGetProducts(new P.Auth.CreatableRequest({ boundary, requester: getRequester() }))
  const requests = entityRequests('Products', { ask: askForProducts, get: ops.getProduct, set: ops.setProduct })
  const changeProduct: (id: AnyId, change: P.Product.ProductChange) => Promise<void> = unbuilt
  const createProduct: (owner: Owner, fields: NewProduct) => Promise<number> = unbuilt

  return {
    askForProducts,
    operations: {
      products,
      experienceIdToProductId,
      ...ops,
      ...requests,
      getProductForExperience,
      changeProduct,
      createProduct,
    },
  }
}
