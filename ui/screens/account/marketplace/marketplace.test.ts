import { reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { mount } from '#ui/testing.ts'
import { type Marketplace, useMarketplace } from './marketplace.ts'
import { randomInt } from './random.ts'

const product = (id: number, name: string, experienceId: number | null, isActive = true) => ({
  id,
  name,
  experienceId,
  state: { isActive },
})
const mocks = vi.hoisted(() => ({ experiences: new Map<number, object>() }))
vi.mock('#client/stores/experience.ts', () => ({
  useExperienceStore: () => ({ getExperience: (id: number) => mocks.experiences.get(id) ?? null }),
}))
vi.mock('#client/stores/commerce.ts', () => ({
  useCommerceStore: () => ({
    products: new Map(
      [
        product(1, 'Harbor', 11),
        product(2, 'Trains', 12),
        product(3, 'Wallpaper', null),
        product(4, 'Withdrawn', 14, false),
      ].map(each => [each.id, each]),
    ),
  }),
}))

async function open(name: string) {
  let marketplace!: Marketplace
  const component = {
    setup() {
      marketplace = useMarketplace()
      return () => null
    },
  }
  await mount(component, {}, { path: '/here', routes: [{ path: '/here', name, component: { render: () => null } }] })
  return marketplace
}
const names = (products: { name: string }[]) => products.map(({ name }) => name)

test('features one of the experiences, and lists and searches the others', async () => {
  mocks.experiences = reactive(new Map())
  const draw = vi.spyOn(Math, 'random').mockReturnValue(0)
  const { products, productsForPage, featuredProduct, filteredProducts, query } = await open(
    'group:marketplace:experiences',
  )
  expect([names(products.value), names(productsForPage.value)]).toEqual([
    ['Harbor', 'Trains', 'Wallpaper'],
    ['Harbor', 'Trains'],
  ])
  expect([featuredProduct.value, names(filteredProducts.value)]).toEqual([null, ['Harbor', 'Trains']])

  mocks.experiences.set(11, { name: 'Harbor' })
  expect([featuredProduct.value?.product.id, names(filteredProducts.value)]).toEqual([1, ['Trains']])
  query.value = 'TRA'
  expect(names(filteredProducts.value)).toEqual(['Trains'])
  query.value = 'harbor'
  expect(filteredProducts.value).toEqual([])
  draw.mockRestore()
})

test('lists no products on other marketplace pages', async () => {
  const { productsForPage, featuredProduct, filteredProducts } = await open('elsewhere')
  expect([productsForPage.value, featuredProduct.value, filteredProducts.value]).toEqual([[], null, []])
})

test('randomInt includes both ends of the range', () => {
  const drawn = [0, 0.5, 0.999].map(random => {
    vi.spyOn(Math, 'random').mockReturnValueOnce(random)
    return [randomInt(0, 4), randomInt(0, 0)]
  })
  vi.restoreAllMocks()
  expect(drawn.map(([wide]) => wide)).toEqual([0, 2, 4])
  expect(drawn.map(([, none]) => none)).toEqual([0, 0, 0])
})
