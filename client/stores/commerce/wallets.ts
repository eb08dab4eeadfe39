import type * as P from '#protocol'
import { assertIsQualifiedWallet, Wallet } from '../../model/creatables/wallet.ts'
import type { Owner } from '../../model/owner.ts'
import { unbuilt } from '../../unbuilt.ts'
import type { AnyId } from '../../util/ids.ts'
import { entityStore } from '../core.ts'

export function walletStorePart() {
  const { map: wallets, ops } = entityStore('Wallet', { check: assertIsQualifiedWallet, model: Wallet, create: 'drop' })
  const getEntityWallets: (owner: Owner, includeInactive?: boolean) => Wallet[] = unbuilt
  const changeWallet: (id: AnyId, change: P.Commerce.WalletChange) => Promise<P.Commerce.WalletEvent> = unbuilt
  const createWallet: (owner: Owner, name: string, description?: string) => Promise<number> = unbuilt
  const requestMyWallets: () => Promise<void> = unbuilt
  const markWalletAsDefault: (id: AnyId, account: unknown) => Promise<void> = unbuilt
  return { wallets, ...ops, getEntityWallets, changeWallet, createWallet, requestMyWallets, markWalletAsDefault }
}
