import type { Account } from '#client/model/account/account.ts'
import type { Product } from '#client/model/creatables/product.ts'
import type { Wallet } from '#client/model/creatables/wallet.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { filterMap } from '#client/util/lists.ts'
import type { SelectMenuOptionData } from '#ui/kit/forms/select.ts'
import type { AnyProfile } from '#ui/kit/profile/anyProfile.ts'
import { canPurchase } from './ownership.ts'

type RecipientOption = SelectMenuOptionData<Owner> & { additional: AnyProfile }

/** Returns the accounts and groups for which the user can buy a product, each with the profile for its picture. */
export function recipientOptions(product: Pick<Product, 'experienceId'>): RecipientOption[] {
  const { activeAccount, activeProfile } = useAccountStore()
  const { getGroup, getGroupProfile } = useGroupStore()
  if (!activeAccount || !activeProfile) return []

  const optionFor = (owner: Owner | null, profile: AnyProfile | null) =>
    owner && profile && canPurchase(owner, product) ? { label: profile.name, value: owner, additional: profile } : null
  const options = filterMap(activeAccount.groupIds, id => {
    const profile = getGroupProfile(id)
    return profile?.state.isActive ? optionFor(getGroup(id), profile) : null
  })
  const own = optionFor(activeAccount, activeProfile)
  return (own ? [own, ...options] : options).sort((a, b) => a.label.localeCompare(b.label))
}

/** Returns the wallet to preselect: the default one if it's active, otherwise the first. */
export function preferredWallet(wallets: Wallet[], recipient: Owner, account: Pick<Account, 'defaults'> | null) {
  const id = isGroup(recipient)
    ? account?.defaults.getGroupDefaultWalletId(recipient.id)
    : account?.defaults.defaultWalletId
  return wallets.find(wallet => wallet.id === id && wallet.state.isActive) ?? wallets[0] ?? null
}
