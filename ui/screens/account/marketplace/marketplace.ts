import { computed, type InjectionKey, provide, ref } from 'vue'
import { useRoute } from 'vue-router'
import type { Experience } from '#client/model/creatables/experience.ts'
import type { Product } from '#client/model/creatables/product.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { useRouteStore } from '#client/stores/route.ts'
import { filterBySearch } from '#client/util/lists.ts'
import { useCreatingEntity } from '#ui/kit/group/useCreatingEntity.ts'
import { entityOwnsProduct, getProductEntity } from './ownership.ts'
import { ProductProfileHandler } from './productProfileHandler.ts'
import { randomInt } from './random.ts'

/** Product with its experience. */
interface ProductData {
  entity: Experience
  product: Product
}

const EXPERIENCES_ROUTES = ['account:marketplace:experiences', 'group:marketplace:experiences']

/** Searches the names of products and of their experiences. */
export const searchProducts = (products: Product[], query: string) =>
  filterBySearch(products, query, product => [product.name, getProductEntity(product)?.name ?? ''])

/** Provides the state shared by the marketplace pages. */
export function useMarketplace() {
  const [commerce, routes, route] = [useCommerceStore(), useRouteStore(), useRoute()]
  const { creatingEntity } = useCreatingEntity()
  const query = ref('')

  function withEntity(product: Product | null): ProductData | null {
    const entity = product && getProductEntity(product)
    return entity ? { entity, product } : null
  }

  const products = computed(() => [...commerce.products.values()].filter(({ state }) => state.isActive))
  const productsForPage = computed(() =>
    EXPERIENCES_ROUTES.includes(String(route.name))
      ? products.value.filter(({ experienceId }) => experienceId !== null)
      : [],
  )
  const featuredProduct = computed(() => {
    const { length } = productsForPage.value
    return length ? withEntity(productsForPage.value[randomInt(0, length - 1)]!) : null
  })
  const filteredProducts = computed(() => {
    const others = productsForPage.value.filter(({ id }) => id !== featuredProduct.value?.product.id)
    return searchProducts(others, query.value)
  })
  const activeProductData = computed(() => {
    const id = routes.getProductId()
    return id === null ? null : withEntity(commerce.getProduct(id))
  })
  const productHandler = computed(() => {
    const active = activeProductData.value
    return active && new ProductProfileHandler(active.product, active.entity)
  })
  return {
    creatingEntity,
    query,
    products,
    productsForPage,
    featuredProduct,
    filteredProducts,
    activeProductData,
    productHandler,
    ownsProduct: (product: Product) => entityOwnsProduct(creatingEntity.value, product),
    getProductEntity,
  }
}
export type Marketplace = ReturnType<typeof useMarketplace>

export const MARKETPLACE_CONTEXT_KEY: InjectionKey<Marketplace> = Symbol('MARKETPLACE_CONTEXT_KEY')
export function provideMarketplace() {
  const marketplace = useMarketplace()
  provide(MARKETPLACE_CONTEXT_KEY, marketplace)
  return marketplace
}
