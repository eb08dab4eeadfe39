import * as P from '#protocol'
import { type ImageSize, ImageType, STANDARD_SIZES } from '../../images.ts'
import { dateOf } from '../../util/dates.ts'
import {
  applyChangeHandler,
  attachment,
  type ChangeHandlers,
  type Qualified,
  type RecordCheck,
  recordCheck,
  throwOnChange,
  update,
} from '../entity.ts'
import { EntityVisibility } from '../values/visibility.ts'
import { Creatable, creatableChangeHandlers } from './creatable.ts'

type Required = 'creator' | 'id' | 'uuid'
export const assertIsQualifiedAsset: RecordCheck<P.Asset.Asset, Required> = recordCheck('Asset', [
  'creator',
  'id',
  'uuid',
])

type AssetContent =
  | { type: 'audio' | 'video' }
  | { type: 'image'; extension: 'gif' | 'heic' | 'jpg' | 'png' | 'svg'; sizes: ImageSize[] }

/** An uploaded file. */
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
    applyChangeHandler(this, changeHandlers, change)
  }
  setKind(kind: P.Asset.AssetKind) {
    this.kind = kind.Match<AssetContent>({
      Audio: () => ({ type: 'audio' }),
      Video: () => ({ type: 'video' }),
      Image: imageContent,
    })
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

const changeHandlers: ChangeHandlers<Asset, P.Asset.AssetChange> = {
  ...creatableChangeHandlers,
  Kind: (asset, kind) => asset.setKind(kind),
  Visibility: update('visibility'),
  Create: throwOnChange('Asset/applyChange', 'Create changes should not be applied to an existing asset.'),
}

const EXTENSIONS = { Gif: 'gif', Heic: 'heic', Jpg: 'jpg', Png: 'png' } as const

function imageContent(image: P.Asset.Image): AssetContent {
  if (image.IsOfKind('Vector')) return { type: 'image', extension: 'svg', sizes: [] }
  const { is, value } = image.value as P.Asset.Raster
  const sizes = value.values.flatMap(({ width, height }): ImageSize[] =>
    width && height ? [[width.value, height.value]] : [],
  )
  return { type: 'image', extension: EXTENSIONS[is], sizes }
}

const RASTERS: Partial<Record<ImageType, keyof typeof EXTENSIONS>> = {
  [ImageType.GIF]: 'Gif',
  [ImageType.HEIC]: 'Heic',
  [ImageType.HEIF]: 'Heic',
  [ImageType.JPG]: 'Jpg',
  [ImageType.PNG]: 'Png',
}

/** Returns the kind of a new picture, which lists the given sizes and the standard sizes. */
export function imageAssetKind(type: ImageType, sizes?: readonly ImageSize[]) {
  const { AssetKind, Image, Raster, Vector } = P.Asset
  if (type === ImageType.SVG) return AssetKind.Image(Image.Vector(Vector.Svg()))
  const raster = RASTERS[type]
  if (!raster) throw new Error(`Unexpected image type [${type}]`)
  return AssetKind.Image(Image.Raster(Raster[raster](buildImageSizes(sizes))))
}

export function buildImageSizes(sizes: readonly ImageSize[] = []) {
  const toInteger = (pixels: number) => new P.TorvelRuntime.TorvelUint32(Math.round(pixels))
  const all = [...sizes, ...STANDARD_SIZES]
  return new P.Asset.Sizes(
    all.map(([width, height]) => new P.Asset.Size({ width: toInteger(width), height: toInteger(height) })),
  )
}
