import type { Account } from '#client/model/account/account.ts'
import type { Product } from '#client/model/creatables/product.ts'
import type { Wallet } from '#client/model/creatables/wallet.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import type { AnyProfile, SelectMenuOptionData } from '#ui/kit/index.ts'
import { unbuilt } from '../../../unbuilt.ts'

/** For whom the user can buy a product; each option brings the profile for its picture. */
export const recipientOptions: (product: Product) => (SelectMenuOptionData<Owner> & { additional: AnyProfile })[] =
  unbuilt

/** The wallet that is offered first: the default one, if it can be used, else the first. */
export function preferredWallet(wallets: Wallet[], recipient: Owner, account: Pick<Account, 'defaults'> | null) {
  const id = isGroup(recipient)
    ? account?.defaults.getGroupDefaultWalletId(recipient.id)
    : account?.defaults.defaultWalletId
  return wallets.find(wallet => wallet.id === id && wallet.state.isActive) ?? wallets[0] ?? null
}
