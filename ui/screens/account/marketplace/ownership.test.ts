import { expect, test, vi } from 'vitest'
import { Group } from '#client/model/group/group.ts'
import * as P from '#protocol'
import { canPurchase, entityOwnsProduct } from './ownership.ts'

const mocks = vi.hoisted(() => ({ owned: [5] as number[] | null, account: { id: 1 } as object | null }))
vi.mock('#client/stores/account.ts', () => ({ useAccountStore: () => ({ activeAccount: mocks.account }) }))
vi.mock('#client/stores/commerce.ts', () => ({
  useCommerceStore: () => ({
    getEntityLibrary: () => mocks.owned && { hasExperience: (id: number) => mocks.owned!.includes(id) },
  }),
}))
const somebody = {} as never
const groupWhere = (allowed: boolean) => {
  const group = new Group(new P.Group.Group({ id: new P.Id.GroupId(7), profile: new P.Group.Profile({}) }) as never)
  group.members.queryRole = () => allowed
  return group
}

test.each([
  ['owned', 5, true, false],
  ['not owned', 6, false, true],
  ['a product without an experience', null, false, true],
])('lets users buy only products that they do not own: %s', (_, experienceId, owns, may) => {
  expect([entityOwnsProduct(somebody, { experienceId }), canPurchase(somebody, { experienceId })]).toEqual([owns, may])
})

test('requires a permission to buy for a group, a recipient and an active account', () => {
  const product = { experienceId: 6 }
  expect([groupWhere(true), groupWhere(false), null].map(entity => canPurchase(entity, product))).toEqual([
    true,
    false,
    false,
  ])
  mocks.account = null
  expect(canPurchase(somebody, product)).toBe(false)
})
