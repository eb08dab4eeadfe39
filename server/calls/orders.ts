import * as P from '#protocol'
import { create, save } from '../creatables/change.ts'
import { isActive, isVisible } from '../creatables/find.ts'
import { requireOwnerPermission, isSameOwner } from '../creatables/owners.ts'
import { refuse } from '../refusal.ts'
import type { Call, Handlers } from './handler.ts'

const { EntryLicenses, License, LicenseEntry, LicenseEntryId, LicensesChange } = P.Commerce

/** Returns the license that a product grants, and the library's licenses of the same kind. */
function goodsOf(kind: P.Product.ProductKind, library: P.Commerce.Library) {
  const licenses = (library.licenses ??= new P.Commerce.Licenses())
  return kind.IsOfKind('KitId')
    ? { held: (licenses.kitIds ??= new EntryLicenses()), entry: LicenseEntryId.KitId(kind.value) }
    : { held: (licenses.creationIds ??= new EntryLicenses()), entry: LicenseEntryId.CreationId(kind.value) }
}

/** Returns the product, wallet and library of an order. Throws if one of them can't be used. */
function resolveOrder(call: Call, { creator, productId, walletId, libraryId }: P.Commerce.Order) {
  const product = call.data.products.get(productId?.value ?? 0)
  const wallet = call.data.wallets.get(walletId?.value ?? 0)
  const library = call.data.libraries.get(libraryId?.value ?? 0)
  if (!product?.kind || !isActive(product) || !isVisible(call, 'Product', product))
    throw refuse.withUserMessage('This product is no longer for sale.')
  if (!wallet || !isSameOwner(wallet.creator, creator)) throw refuse.unauthorized("The wallet isn't the buyer's")
  if (!isActive(wallet)) throw refuse.withUserMessage('This wallet is no longer in use.')
  if (!library || !isSameOwner(library.creator, creator)) throw refuse.unauthorized("The library isn't the buyer's")
  return { product, ...goodsOf(product.kind, library), wallet, library }
}

export const orderCalls = {
  CommerceGetOrders(_, call) {
    const { accountId } = call.caller()
    const me = P.Auth.Creator.AccountId(new P.Id.AccountId(accountId))
    return new P.Commerce.Orders(call.data.orders.values().filter(order => isSameOwner(order.creator, me)))
  },

  /** Buys a product: takes its current price from the wallet and adds the license to the library. */
  CommerceChangeOrder({ orderId, change }, call) {
    if (orderId?.value || !change?.IsOfKind('Create')) throw refuse.usage("Orders can't be changed")
    const order = change.value
    requireOwnerPermission(call, order.creator, 'OrderCreate')
    const { product, wallet, library, held, entry } = resolveOrder(call, order)
    const price = product.price?.value ?? 0n
    const coins = wallet.coins?.value ?? 0n

    if (held.has(entry.value)) throw refuse.withUserMessage('This is already in the library.')
    if (order.price && order.price.value !== price)
      throw refuse.withUserMessage(`The price has changed. It is now ${price} coins.`)
    if (coins < price) throw refuse.withUserMessage(`This costs ${price} coins, but the wallet has only ${coins}.`)

    order.price = new P.Common.Coins(price)
    order.state = P.Commerce.OrderState.Delivered()
    order.events = undefined
    const event = create(call, 'Order', change)

    if (price) {
      wallet.coins = new P.Common.Coins(coins - price)
      const credit = new P.Commerce.Credit(new P.Common.Coins(price), P.Commerce.CreditKind.OrderId(order.id!))
      const paid = P.Commerce.WalletChange.Coins(P.Commerce.CoinsChange.Credit(credit))
      save(call, 'Wallet', wallet, paid)
    }
    const license = new License({ seats: P.Common.Seats.Fixed(new P.TorvelRuntime.TorvelUint32(1)) })
    held.set(entry.value, license)
    save(
      call,
      'Library',
      library,
      P.Commerce.LibraryChange.Licenses(LicensesChange.Insert(new LicenseEntry(entry, license))),
    )
    return event
  },
} satisfies Partial<Handlers>
