import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { applyArm, type Arms, attachment, plain, refuse, update } from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableArms, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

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
    applyArm(this, arms, change)
  }
  /** Updates the experience. A kit doesn't change it. */
  updateProductKind(kind: P.Product.ProductKind) {
    if (kind.IsOfKind('CreationId')) this.experienceId = kind.value.value
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.ProductId(this.torvelId), label)
  }
}

const arms: Arms<Product, P.Product.ProductChange> = {
  ...creatableArms,
  Description: plain('description'),
  Kind: (product, kind) => product.updateProductKind(kind),
  Price: plain('price'),
  Visibility: update('visibility'),
  Create: refuse('Product/applyChange', 'Create changes should not be applied to an existing product.'),
}
