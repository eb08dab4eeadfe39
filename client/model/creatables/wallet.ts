import * as P from '#protocol'
import { applyChangeHandler, attachment, type ChangeHandlers, setValue, throwOnChange } from '../entity.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedWallet: OwnedCheck<P.Commerce.Wallet> = ownedCheck('Wallet')

export class Wallet extends Creatable<P.Id.WalletId> {
  coins: bigint
  description: string
  constructor(record: Owned<P.Commerce.Wallet>) {
    super(record)
    this.coins = record.coins?.value ?? 0n
    this.description = record.description?.value ?? ''
  }
  applyChange(change: P.Commerce.WalletChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.WalletId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<Wallet, P.Commerce.WalletChange> = {
  ...creatableChangeHandlers,
  Description: setValue('description'),
  /** A debit adds coins, a credit removes them. */
  Coins: (wallet, change) => {
    const { value } = change.value.coins
    wallet.coins += change.IsOfKind('Debit') ? value : -value
  },
  Create: throwOnChange('Wallet/applyChange', 'Create changes should not be applied to an existing wallet.'),
}
