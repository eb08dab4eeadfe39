import { computed } from 'vue'
import * as P from '#protocol'
import { getRequester } from '../../identity/requester.ts'
import type { Experience } from '../../model/creatables/experience.ts'
import { assertIsQualifiedProduct, Product } from '../../model/creatables/product.ts'
import { creatorOf, type Owner } from '../../model/owner.ts'
import { descriptionOf } from '../../requests/description.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { creatableRequest, entityRequests, entityStore, requireIdAndChange } from '../entityStore.ts'
import { read } from '../../requests/retry.ts'

interface NewProduct {
  description?: string
  experience?: Experience | null
  name: string
  /** Price in whole coins. */
  price: number
  visibility: P.Common.Visibility
}

export function productStorePart() {
  const { map: products, ops } = entityStore('Product', {
    check: assertIsQualifiedProduct,
    model: Product,
    create: 'store',
  })
  /** Product IDs, keyed by the ID of the experience that the product offers. */
  const experienceIdToProductId = computed(() => {
    const listed = new Map<number, number>()
    for (const { experienceId, id } of products.values()) if (experienceId !== null) listed.set(experienceId, id)
    return listed
  })
  function getProductForExperience(experienceId: AnyId): Product | null {
    const productId = experienceIdToProductId.value.get(idValue(experienceId))
    return productId === undefined ? null : ops.getProduct(productId)
  }

  const askForProducts = (boundary: P.Data.Boundary) => read(P.ProductGetProducts, creatableRequest(boundary))
  const requests = entityRequests('Products', { ask: askForProducts, get: ops.getProduct, set: ops.setProduct })

  function send(id: AnyId, change: P.Product.ProductChange) {
    const productId = new P.Id.ProductId(idValue(id))
    return P.ProductChangeProduct(new P.Product.ChangeProductInput({ change, productId, requester: getRequester() }))
  }
  async function changeProduct(id: AnyId, change: P.Product.ProductChange): Promise<void> {
    await send(id, change)
    ops.applyProductChange(id, change)
  }
  async function createProduct(
    owner: Owner,
    { description, experience, name, price, visibility }: NewProduct,
  ): Promise<number> {
    const record = new P.Product.Product({
      creator: creatorOf(owner),
      description: descriptionOf(description),
      kind: experience ? P.Product.ProductKind.CreationId(experience.torvelId) : undefined,
      name: new P.Common.Name(name),
      price: new P.Common.Coins(BigInt(price)),
      state: P.Common.State.Active(),
      visibility,
    })
    const event = await send(0, P.Product.ProductChange.Create(record))
    const { id, change } = requireIdAndChange(event, 'productId', 'Commerce/createProduct')
    ops.applyProductChange(id, change)
    return id.value
  }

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
