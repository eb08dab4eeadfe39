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

/** A product with what it gives. */
interface ProductData {
  entity: Experience
  product: Product
}

const EXPERIENCES_ROUTES = ['account:marketplace:experiences', 'group:marketplace:experiences']

/** What the pages of a marketplace share. */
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
  /** Drawn by lot. It stays while it is on offer: a purchase moves nothing. */
  const featuredProduct = computed<ProductData | null>(shown => {
    const offered = productsForPage.value
    const drawn = offered.find(({ id }) => id === shown?.product.id) ?? offered[randomInt(0, offered.length - 1)]
    return withEntity(drawn ?? null)
  })
  /** While one searches, the featured one is a product like the others. */
  const filteredProducts = computed(() =>
    query.value
      ? filterBySearch(productsForPage.value, query.value, product => getProductEntity(product)?.name ?? product.name)
      : productsForPage.value.filter(({ id }) => id !== featuredProduct.value?.product.id),
  )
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
