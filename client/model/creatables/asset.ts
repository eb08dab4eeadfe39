import * as P from '#protocol'
import type { ImageSize, ImageType } from '../../images.ts'
import { unbuilt } from '../../unbuilt.ts'
import { dateOf } from '../../util/dates.ts'
import {
  applyArm,
  type Arms,
  attachment,
  type Qualified,
  type RecordCheck,
  recordCheck,
  refuse,
  update,
} from '../core.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableArms } from './core.ts'

type Required = 'creator' | 'id' | 'uuid'
export const assertIsQualifiedAsset: RecordCheck<P.Asset.Asset, Required> = recordCheck('Asset', [
  'creator',
  'id',
  'uuid',
])

export type AssetContent =
  | { type: 'audio' | 'video' }
  | { type: 'image'; extension: 'gif' | 'heic' | 'jpg' | 'png' | 'svg'; sizes: ImageSize[] }

/** A file that somebody uploaded. */
export class Asset extends Creatable<P.Id.AssetId> {
  created: Date | null
  kind: AssetContent | null = null
  uuid: P.Asset.AssetUuid
  visibility: EntityVisibility
  constructor(record: Qualified<P.Asset.Asset, Required>) {
    super(record)
    this.created = dateOf(record.created)
    this.uuid = record.uuid
    this.visibility = new EntityVisibility(record.visibility)
    if (record.kind) this.setKind(record.kind)
  }
  applyChange(change: P.Asset.AssetChange) {
    applyArm(this, arms, change)
  }
  setKind(_kind: P.Asset.AssetKind): void {
    unbuilt()
  }
  isAudioAsset() {
    return this.kind?.type === 'audio'
  }
  isImageAsset() {
    return this.kind?.type === 'image'
  }
  isVideoAsset() {
    return this.kind?.type === 'video'
  }
  toAttachment(label?: P.Attachment.AttachmentLabel) {
    return attachment(P.Attachment.AttachmentTarget.AssetId(this.torvelId), label)
  }
}

const arms: Arms<Asset, P.Asset.AssetChange> = {
  ...creatableArms,
  Kind: (asset, kind) => asset.setKind(kind),
  Visibility: update('visibility'),
  Create: refuse('Asset/applyChange', 'Create changes should not be applied to an existing asset.'),
}

/** The kind of a new picture, and in which sizes it is wanted beside the standard ones. */
export function imageAssetKind(_type: ImageType, _sizes?: readonly ImageSize[]): P.Asset.AssetKind {
  return unbuilt()
}
export function buildImageSizes(_sizes?: readonly ImageSize[]): P.Asset.Sizes {
  return unbuilt()
}
