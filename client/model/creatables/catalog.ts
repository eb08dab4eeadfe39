import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { type AnyId, idValue, idValues } from '../../util/ids.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  setValue,
  throwOnChange,
  update,
  updateIdSet,
} from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedCatalog: OwnedCheck<P.Commerce.Catalog> = ownedCheck('Catalog')

export class Catalog extends Creatable<P.Id.CatalogId> {
  created: Date | null
  description: string
  productIds: Set<number>
  visibility: EntityVisibility
  constructor(record: Owned<P.Commerce.Catalog>) {
    super(record)
    this.created = dateOf(record.created)
    this.description = record.description?.value ?? ''
    this.productIds = new Set(idValues(record.productIds))
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Commerce.CatalogChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  hasProduct(id: AnyId) {
    return this.productIds.has(idValue(id))
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.CatalogId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<Catalog, P.Commerce.CatalogChange> = {
  ...creatableChangeHandlers,
  Description: setValue('description'),
  Visibility: update('visibility'),
  ProductIds: updateIdSet('productIds'),
  Create: throwOnChange('Catalog/applyChange', 'Create changes should not be applied to an existing catalog.'),
}
