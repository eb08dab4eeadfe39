import { type ComputedRef, type InjectionKey, provide, type Ref } from 'vue'
import type { Experience } from '#client/model/creatables/experience.ts'
import type { Product } from '#client/model/creatables/product.ts'
import type { Owner } from '#client/model/owner.ts'
import { unbuilt } from '../../../unbuilt.ts'
import type { ProductProfileHandler } from './productProfileHandler.ts'

/** A product with what it gives. */
export interface ProductData {
  entity: Experience
  product: Product
}
export interface Marketplace {
  creatingEntity: ComputedRef<Owner | null>
  query: Ref<string>
  products: ComputedRef<Product[]>
  productsForPage: ComputedRef<Product[]>
  featuredProduct: Readonly<Ref<ProductData | null>>
  filteredProducts: ComputedRef<Product[]>
  activeProductData: ComputedRef<ProductData | null>
  productHandler: ComputedRef<ProductProfileHandler | null>
  ownsProduct(product: Product): boolean
  getProductEntity(product: Product): Experience | null
}

/** What the pages of a marketplace share. */
export const useMarketplace: () => Marketplace = unbuilt

export const MARKETPLACE_CONTEXT_KEY: InjectionKey<Marketplace> = Symbol('MARKETPLACE_CONTEXT_KEY')
export function provideMarketplace() {
  const marketplace = useMarketplace()
  provide(MARKETPLACE_CONTEXT_KEY, marketplace)
  return marketplace
}
