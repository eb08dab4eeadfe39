import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import * as P from '#protocol'
import { type Person, startTestServer, type TestServer } from '../testing.ts'

const { Coins, Name, State, Visibility } = P.Common
const PRICE = 300n

let server: TestServer
let seller: Person
let buyer: Person
let product: P.Product.Product
let parts: { libraryId: P.Id.LibraryId; walletId: P.Id.WalletId; productId: P.Id.ProductId }

const by = (person: Person) => P.Auth.Creator.AccountId(person.accountId)

beforeAll(async () => {
  server = await startTestServer()
  seller = await server.newPerson('Seller')
})
afterAll(() => server.close())

/** Creates a buyer with an empty library and 1000 coins, and a product to buy. */
beforeEach(async ({ task }) => {
  buyer = await server.newPerson(`Buyer${task.id}`)
  const offer = { creator: by(seller), visibility: Visibility.Public(), state: State.Active() }
  const { creationId } = await seller.call(
    'CreationChangeCreation',
    new P.Creation.ChangeCreationInput({ change: P.Creation.CreationChange.Create(new P.Creation.Creation(offer)) }),
  )
  product = new P.Product.Product({
    ...offer,
    price: new Coins(PRICE),
    kind: P.Product.ProductKind.CreationId(creationId!),
  })
  const { productId } = await changeProduct(P.Product.ProductChange.Create(product))
  parts = { productId: productId!, ...(await newPurse(buyer)) }
})

const changeProduct = (change: P.Product.ProductChange, productId?: P.Id.ProductId) =>
  seller.call('ProductChangeProduct', new P.Product.ChangeProductInput({ productId, change }))

async function newPurse(owner: Person) {
  const library = P.Commerce.LibraryChange.Create(new P.Commerce.Library({ creator: by(owner) }))
  const wallet = P.Commerce.WalletChange.Create(new P.Commerce.Wallet({ creator: by(owner), name: new Name('Wallet') }))
  const { libraryId } = await owner.call(
    'CommerceChangeLibrary',
    new P.Commerce.ChangeLibraryInput({ change: library }),
  )
  const { walletId } = await owner.call('CommerceChangeWallet', new P.Commerce.ChangeWalletInput({ change: wallet }))
  return { libraryId: libraryId!, walletId: walletId! }
}

function order(changed: Partial<P.Commerce.Order> = {}) {
  const order = new P.Commerce.Order({ creator: by(buyer), price: new Coins(PRICE), ...parts, ...changed })
  const change = P.Commerce.OrderChange.Create(order)
  return buyer.call('CommerceChangeOrder', new P.Commerce.ChangeOrderInput({ orderId: new P.Id.OrderId(0), change }))
}
const coins = () => server.data.wallets.get(parts.walletId.value)!.coins!.value
const licenses = () => server.data.libraries.get(parts.libraryId.value)!.licenses?.creationIds?.size ?? 0

test('takes the coins, adds the license and sends the buyer an event for each', async () => {
  const response = await order()
  expect(response).toMatchObject({ change: { is: 'Create', value: { ...parts, price: { value: PRICE } } } })
  expect([coins(), licenses()]).toEqual([1000n - PRICE, 1])

  const changeOf = (kind: 'Wallet' | 'Library', name: string) =>
    buyer.client.event(({ value }) => {
      const made = value instanceof P.Account.AccountEvent && value.change?.value
      return (
        made instanceof P.Creatable.CreatableEvent &&
        made.is === kind &&
        made.value.change?.is === name &&
        made.value.change
      )
    })
  expect(await changeOf('Wallet', 'Coins')).toMatchObject({
    value: { is: 'Credit', value: { coins: { value: PRICE }, kind: { is: 'OrderId', value: response.orderId } } },
  })
  expect(await changeOf('Library', 'Licenses')).toMatchObject({ value: { is: 'Insert' } })

  const orders = await buyer.call('CommerceGetOrders', buyer.requester)
  expect(orders.values).toMatchObject([{ id: response.orderId, ...parts }])
  expect((await seller.call('CommerceGetOrders', seller.requester)).values).toEqual([])
})

const told = (text: RegExp) => ({ is: 'Message', value: { value: expect.stringMatching(text) } })
const unauthorized = { is: 'Call', value: { status: { is: 'Unauthorized' } } }

test.each<[string, () => Promise<unknown>, object]>([
  ['for a product that the buyer has already', () => order().then(() => order()), told(/already/)],
  ['with another price', () => order({ price: new Coins(1n) }), told(/price has changed/)],
  ['for an unknown product', () => order({ productId: new P.Id.ProductId(999) }), told(/no longer for sale/)],
  ["with the seller's wallet", async () => order({ walletId: (await newPurse(seller)).walletId }), unauthorized],
  ['for another account', () => order({ creator: by(seller) }), unauthorized],
  ['without a library', () => order({ libraryId: new P.Id.LibraryId(999) }), unauthorized],
  [
    'that costs more than the wallet contains',
    async () => {
      const price = new Coins(1001n)
      await changeProduct(P.Product.ProductChange.Price(price), parts.productId)
      return order({ price })
    },
    told(/costs 1001 coins, but the wallet has only 1000/),
  ],
  [
    'for a product that is no longer for sale',
    async () => {
      await changeProduct(P.Product.ProductChange.State(State.Inactive()), parts.productId)
      return order()
    },
    told(/no longer for sale/),
  ],
])('rejects an order %s and charges nothing for it', async (name, place, error) => {
  await expect(place()).rejects.toMatchObject(error)
  const held = name.endsWith('already') ? 1 : 0
  expect([coins(), licenses()]).toEqual([1000n - PRICE * BigInt(held), held])
})
