import * as P from '#protocol'
import { getRequester } from '../../identity/requester.ts'
import { assertIsQualifiedWallet, Wallet } from '../../model/creatables/wallet.ts'
import { creatorOf, type Owner } from '../../model/owner.ts'
import { BoundaryBuilder } from '../../requests/boundary.ts'
import { descriptionOf } from '../../requests/description.ts'
import { LocatedError, logError } from '../../util/errors.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import { filterMap } from '../../util/lists.ts'
import { useAccountStore } from '../account.ts'
import { creatableRequest, entityStore, requireIdAndChange, setAll } from '../entityStore.ts'
import { read } from '../../requests/retry.ts'

export function walletStorePart() {
  const { map: wallets, ops } = entityStore('Wallet', { check: assertIsQualifiedWallet, model: Wallet, create: 'drop' })
  const getEntityWallets = (owner: Owner, includeInactive = false): Wallet[] =>
    filterMap(owner.creatables.walletIds, ops.getWallet).filter(({ state }) => includeInactive || state.isActive)

  async function changeWallet(id: AnyId, change: P.Commerce.WalletChange): Promise<P.Commerce.WalletEvent> {
    const walletId = new P.Id.WalletId(idValue(id))
    const input = new P.Commerce.ChangeWalletInput({ change, requester: getRequester(), walletId })
    const event = await P.CommerceChangeWallet(input)
    const changed = requireIdAndChange(
      event,
      'walletId',
      'Wallet/changeWallet',
      'Returned event is missing expected data.',
    )
    ops.applyWalletChange(changed.id, changed.change)
    return event
  }
  /** Creates a wallet and returns its ID. The store holds the wallet only after a request for it. */
  async function createWallet(owner: Owner, name: string, description?: string): Promise<number> {
    const record = new P.Commerce.Wallet({
      creator: creatorOf(owner),
      description: descriptionOf(description),
      name: new P.Common.Name(name),
      state: P.Common.State.Active(),
    })
    const { walletId } = await changeWallet(0, P.Commerce.WalletChange.Create(record))
    return walletId!.value
  }

  /** Loads the user's wallets. Logs errors instead of throwing them. */
  async function requestMyWallets(): Promise<void> {
    if (!useAccountStore().activeAccount) return
    try {
      setAll((await read(P.CommerceGetWallets, creatableRequest(BoundaryBuilder.All()))).values, ops.setWallet)
    } catch (error) {
      logError(error)
    }
  }
  async function markWalletAsDefault(id: AnyId, account: unknown): Promise<void> {
    const { activeAccount, updateAccount } = useAccountStore()
    if (account != null) {
      const change = P.Account.DefaultsChange.WalletId(new P.Id.WalletId(idValue(id)))
      await updateAccount(P.Account.AccountChange.Defaults(change))
    } else if (!activeAccount) throw new LocatedError('Wallet/markWalletAsDefault', 'No active account.')
  }
  return { wallets, ...ops, getEntityWallets, changeWallet, createWallet, requestMyWallets, markWalletAsDefault }
}
