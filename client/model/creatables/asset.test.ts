import { expect, it } from 'vitest'
import * as P from '#protocol'
import { ImageType } from '../../images.ts'
import { Asset, imageAssetKind } from './asset.ts'

const build = (kind?: P.Asset.AssetKind) =>
  new Asset({
    creator: P.Auth.Creator.AccountId(new P.Id.AccountId(1)),
    id: new P.Id.AssetId(2),
    uuid: new P.Asset.AssetUuid('u'),
    kind,
  } as ConstructorParameters<typeof Asset>[0])

it.each([
  [ImageType.GIF, 'gif'],
  [ImageType.HEIC, 'heic'],
  [ImageType.HEIF, 'heic'],
  [ImageType.JPG, 'jpg'],
  [ImageType.PNG, 'png'],
  [ImageType.SVG, 'svg'],
])('stores a picture of type %s as %s in the requested sizes', (type, extension) => {
  const asset = build(imageAssetKind(type, [[99.6, 50]]))
  const sizes =
    extension === 'svg'
      ? []
      : [
          [100, 50],
          [150, 150],
        ]
  expect([asset.isImageAsset(), asset.kind]).toEqual([true, { type: 'image', extension, sizes }])
})

it('recognizes audio, video, pictures of unknown size and assets without a kind', () => {
  const { AssetKind, Audio, Image, Raster, Size, Sizes, Video } = P.Asset
  const sizes = new Sizes([new Size({ width: new P.TorvelRuntime.TorvelUint32(9) })])
  expect(build(AssetKind.Audio(Audio.Mp3())).isAudioAsset()).toBe(true)
  expect(build(AssetKind.Video(Video.Mov())).isVideoAsset()).toBe(true)
  expect(build(AssetKind.Image(Image.Raster(Raster.Png(sizes)))).kind).toMatchObject({ sizes: [] })
  expect(build()).toMatchObject({ kind: null })
  expect(() => imageAssetKind('image/bmp' as ImageType)).toThrow('Unexpected image type [image/bmp]')
})
