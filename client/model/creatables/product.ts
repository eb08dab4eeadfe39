import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { applyChangeHandler, attachment, type ChangeHandlers, setValue, throwOnChange, update } from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedProduct: OwnedCheck<P.Product.Product> = ownedCheck('Product')

export class Product extends Creatable<P.Id.ProductId> {
  created: Date | null
  description: string
  experienceId: number | null = null
  price: bigint
  visibility: EntityVisibility
  constructor(record: Owned<P.Product.Product>) {
    super(record)
    this.created = dateOf(record.created)
    this.description = record.description?.value ?? ''
    this.price = record.price?.value ?? 0n
    this.visibility = new EntityVisibility(record.visibility)
    if (record.kind) this.updateProductKind(record.kind)
  }
  get torvelPrice() {
    return new P.Common.Coins(this.price)
  }
  applyChange(change: P.Product.ProductChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  /** Updates the experience. A kit doesn't change it. */
  updateProductKind(kind: P.Product.ProductKind) {
    if (kind.IsOfKind('CreationId')) this.experienceId = kind.value.value
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.ProductId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<Product, P.Product.ProductChange> = {
  ...creatableChangeHandlers,
  Description: setValue('description'),
  Kind: (product, kind) => product.updateProductKind(kind),
  Price: setValue('price'),
  Visibility: update('visibility'),
  Create: throwOnChange('Product/applyChange', 'Create changes should not be applied to an existing product.'),
}
