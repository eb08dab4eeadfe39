import { computed } from 'vue'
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
  /** Which product lists an experience. */
  const experienceIdToProductId = computed(() => {
    const listed = new Map<number, number>()
    for (const { experienceId, id } of products.values()) if (experienceId !== null) listed.set(experienceId, id)
    return listed
  })
  function getProductForExperience(experienceId: AnyId): Product | null {
    const productId = experienceIdToProductId.value.get(idValue(experienceId))
    return productId === undefined ? null : ops.getProduct(productId)
  }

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
