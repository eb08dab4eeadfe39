import * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { idValues } from '../../util/ids.ts'
import { applyChangeHandler, attachment, type ChangeHandlers, throwOnChange, update, updateIdSet } from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers, type Owned, type OwnedCheck, ownedCheck } from './creatable.ts'

export const assertIsQualifiedGallery: OwnedCheck<P.Asset.Gallery> = ownedCheck(
  'Gallery',
  'Galleries lacks required fields.',
)

/** A collection of assets. */
export class Gallery extends Creatable<P.Id.GalleryId> {
  assetIds: Set<number>
  readonly categories = { audio: false, image: false, video: false }
  created: Date | null
  visibility: EntityVisibility
  constructor(record: Owned<P.Asset.Gallery>) {
    super(record)
    this.assetIds = new Set(idValues(record.assetIds))
    for (const category of record.categories ?? [])
      this.categories[category.is.toLowerCase() as Lowercase<typeof category.is>] = true
    this.created = dateOf(record.created)
    this.visibility = new EntityVisibility(record.visibility)
  }
  applyChange(change: P.Asset.GalleryChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.GalleryId(this.torvelId), label)
  }
}

const changeHandlers: ChangeHandlers<Gallery, P.Asset.GalleryChange> = {
  ...creatableChangeHandlers,
  AssetIds: updateIdSet('assetIds'),
  Visibility: update('visibility'),
  Create: throwOnChange('Galleries/applyChange', 'Create changes should not be applied to an existing gallery.'),
}
