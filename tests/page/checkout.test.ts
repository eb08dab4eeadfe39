import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import * as P from '#protocol'
import type { Person } from '#server/testing.ts'
import { useSite } from './browser.ts'
import { createGroup } from './groupChat.ts'

const site = useSite({ empty: false })

const byName = (product: string) => ({ name: product, exact: true })
const openMarket = async (person: Person) => (await site.openAs(person, '/marketplace')).page
/** Locates the tile of a product in the marketplace or a library. */
const tileOf = (page: Page, product: string) => page.getByRole('group', byName(product))
async function openProduct(page: Page, product: string) {
  await tileOf(page, product).getByRole('button').click()
  return page.getByRole('dialog', byName(product))
}
async function openCheckout(page: Page, product: string) {
  const card = await openProduct(page, product)
  await card.getByRole('button', { name: 'Buy Now' }).click()
  return card
}
/** Returns the coins in each wallet of the owner, and the number of their orders. */
function accountsOf(owner: P.Auth.Creator) {
  const isOwn = ({ creator }: { creator?: P.Auth.Creator }) =>
    creator?.is === owner.is && creator.value.value === owner.value.value
  const { orders, wallets } = site.server.data
  return {
    coins: wallets
      .values()
      .filter(isOwn)
      .map(({ coins }) => coins!.value),
    orders: orders.values().filter(isOwn).length,
  }
}

test('ordering a free product adds it to the library, and the marketplace shows it as owned', async () => {
  const ada = await site.server.newPerson('Ada')
  const page = await openMarket(ada)
  const card = await openCheckout(page, 'Skylark Harbor')
  await card.getByRole('region', { name: 'Checkout' }).and(page.locator(':focus')).waitFor()
  await card.getByText('Total: Free').waitFor()
  await card.getByText('A new wallet will be created.').waitFor()
  expect(await card.getByRole('combobox').count()).toBe(0)

  await card.getByRole('button', { name: 'Place Order' }).click()
  await card.getByText('Skylark Harbor has been added to your library.').waitFor()
  await card.locator('.checkout-content .cta-button', { hasText: 'Close' }).click()
  await card.waitFor({ state: 'detached' })
  expect(accountsOf(P.Auth.Creator.AccountId(ada.accountId))).toEqual({ coins: [1000n], orders: 1 })

  await tileOf(page, 'Skylark Harbor').getByText('Owned').waitFor()
  await page.getByRole('link', { name: 'Library' }).click()
  await openProduct(page, 'Skylark Harbor')
  await card.getByText('Owned').waitFor()
  expect(await card.getByRole('button', { name: 'Buy Now' }).count()).toBe(0)
})

test.each(['CommerceChangeWallet', 'CommerceChangeOrder'])(
  'an order is paid only once when the response to %s is lost',
  async lost => {
    const eve = await site.server.newPerson('Eve')
    const page = await openMarket(eve)
    const card = await openCheckout(page, 'Tiny Trains')
    site.server.faults.response = call => {
      if (call !== lost) return
      site.resetFaults()
      return { drop: true, close: true }
    }
    await card.getByRole('button', { name: 'Place Order' }).click()
    await card.getByText('Tiny Trains has been added to your library.').waitFor()
    expect(accountsOf(P.Auth.Creator.AccountId(eve.accountId))).toEqual({ coins: [750n], orders: 1 })
  },
)

test('a product bought for a group is added to its library, and a double click orders it once', async () => {
  const ben = await site.server.newPerson('Ben')
  const groupId = await createGroup(ben)
  const page = await openMarket(ben)
  const card = await openCheckout(page, 'Tiny Trains')
  await card.getByRole('img', { name: 'MIR' }).waitFor()
  await card.getByRole('combobox', { name: 'Profile' }).click()
  await page.getByRole('option', { name: 'Garden' }).click()

  site.server.faults.response = () => ({ delay: 100 })
  await card.getByRole('button', { name: 'Place Order' }).evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await card.getByText("Tiny Trains has been added to this group's library.").waitFor()
  expect(accountsOf(P.Auth.Creator.GroupId(groupId))).toEqual({ coins: [750n], orders: 1 })
  expect(accountsOf(P.Auth.Creator.AccountId(ben.accountId))).toEqual({ coins: [], orders: 0 })

  await page.goto(`/groups/${groupId.value}/library`)
  await tileOf(page, 'Tiny Trains').waitFor()
})

test('in a narrow window, the recipient of an order can be chosen by touch, and long names fit', async () => {
  const dana = await site.server.newPerson('Dana')
  const name = 'Neighbours of the Garden behind the Old Mill by the River'
  await createGroup(dana, name)
  const { page } = await site.openAs(dana, '/marketplace', { viewport: { width: 400, height: 800 }, hasTouch: true })
  const card = await openCheckout(page, 'Tiny Trains')
  const profile = card.getByRole('combobox', { name: 'Profile' })
  await profile.tap()
  await page.getByRole('option', { name }).tap()
  await profile.getByText(name).waitFor()
  expect(await card.locator('.checkout-content').evaluate(el => el.scrollWidth - el.clientWidth)).toBe(0)
  expect(page.consoleErrors).toEqual([])
})

test('a refused order costs nothing, shows the reason, and can be retried with the new wallet', async () => {
  const cleo = await site.server.newPerson('Cleo')
  const self = P.Auth.Creator.AccountId(cleo.accountId)
  const card = await openCheckout(await openMarket(cleo), 'Tiny Trains')
  site.refuse('CommerceChangeOrder', 'The till is closed.')
  const placeOrder = card.getByRole('button', { name: 'Place Order' })
  await placeOrder.click()
  await card.getByRole('alert').getByText('The till is closed.').waitFor()
  await card.getByRole('combobox', { name: 'Wallet' }).getByText('Wallet').waitFor()
  expect(accountsOf(self)).toEqual({ coins: [1000n], orders: 0 })

  site.resetFaults()
  await placeOrder.click()
  await card.getByText('Purchase Complete').waitFor()
  expect(accountsOf(self)).toEqual({ coins: [750n], orders: 1 })
})

test('a changed price must be confirmed, and owners keep a product that is no longer sold', async () => {
  const [seller, buyer] = await Promise.all(['Selma', 'Bo'].map(name => site.server.newPerson(name)))
  const creator = P.Auth.Creator.AccountId(seller!.accountId)
  const offered = {
    creator,
    name: new P.Common.Name(`Kites of ${seller!.address}`),
    visibility: P.Common.Visibility.Public(),
  }
  const creation = P.Creation.CreationChange.Create(new P.Creation.Creation(offered))
  const { creationId } = await seller!.call(
    'CreationChangeCreation',
    new P.Creation.ChangeCreationInput({ change: creation }),
  )
  const change = (change: P.Product.ProductChange, productId?: P.Id.ProductId) =>
    seller!.call('ProductChangeProduct', new P.Product.ChangeProductInput({ productId, change }))
  const kind = P.Product.ProductKind.CreationId(creationId!)
  const product = new P.Product.Product({ ...offered, kind, price: new P.Common.Coins(20n) })
  const { productId } = await change(P.Product.ProductChange.Create(product))

  const page = await openMarket(buyer!)
  const card = await openCheckout(page, offered.name.value)
  await card.getByText('Total: 20').waitFor()
  await change(P.Product.ProductChange.Price(new P.Common.Coins(30n)), productId)
  await card.getByRole('button', { name: 'Place Order' }).click()
  await card.getByText('The price has changed. It is now 30 coins.').waitFor()
  await card.getByText('Total: 30').waitFor()
  await card.getByRole('button', { name: 'Place Order' }).click()
  await card.getByText('Purchase Complete').waitFor()
  expect(accountsOf(P.Auth.Creator.AccountId(buyer!.accountId)).coins).toEqual([970n])

  await change(P.Product.ProductChange.State(P.Common.State.Inactive()), productId)
  await page.goto('/library')
  await tileOf(page, offered.name.value).waitFor()
})
