import * as P from '#protocol'
import { fromSecondClock } from '../../util/dates.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  type Qualified,
  type RecordCheck,
  recordCheck,
  setProtocolValue,
  throwOnChange,
} from '../entity.ts'
import { OwnedEntity, ownedChangeHandlers } from './creatable.ts'

type Required = 'created' | 'creator' | 'id' | 'libraryId' | 'productId' | 'walletId'
export const assertIsQualifiedOrder: RecordCheck<P.Commerce.Order, Required> = recordCheck('Order', [
  'created',
  'creator',
  'id',
  'libraryId',
  'productId',
  'walletId',
])

export class Order extends OwnedEntity<P.Id.OrderId> {
  created: Date
  libraryId: number
  price: bigint
  productId: number
  state: P.Commerce.OrderState | null
  torvelWalletId: P.Id.WalletId
  constructor(record: Qualified<P.Commerce.Order, Required>) {
    super(record)
    this.created = fromSecondClock(record.created)
    this.libraryId = record.libraryId.value
    this.price = record.price?.value ?? 0n
    this.productId = record.productId.value
    this.state = record.state ?? null
    this.torvelWalletId = record.walletId
  }
  get walletId() {
    return this.torvelWalletId.value
  }
  applyChange(change: P.Commerce.OrderChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.OrderId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<Order, P.Commerce.OrderChange> = {
  ...ownedChangeHandlers,
  State: setProtocolValue('state'),
  Create: throwOnChange('Order/applyChange', 'Create changes should not be applied to an existing order.'),
}
