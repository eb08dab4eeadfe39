import { defineStore } from 'pinia'
import type * as P from '#protocol'
import type { ImageSize } from '../images.ts'
import { Asset, assertIsQualifiedAsset } from '../model/creatables/asset.ts'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { entityStore } from './core.ts'

export interface UploadOptions {
  /** In which the picture is wanted, beside the usual one. */
  sizes?: readonly ImageSize[]
  compress?: boolean
  /** Hears whether the file itself has arrived. The asset exists in either case. */
  onUpload?(arrived: boolean): void
}

export const useAssetStore = defineStore('asset', () => {
  const { map: assets, ops } = entityStore('Asset', { check: assertIsQualifiedAsset, model: Asset, create: 'store' })
  const changeAsset: (id: AnyId | null, change: P.Asset.AssetChange) => Promise<P.Asset.AssetChange> = unbuilt
  const requestAssets: (owner: Owner, boundary: P.Data.Boundary) => Promise<void> = unbuilt
  const requestMyAssets: () => Promise<void> = unbuilt
  const uploadAsset: (file: File, options?: UploadOptions) => Promise<Asset> = unbuilt
  const $reset = () => assets.clear()
  return { assets, ...ops, changeAsset, requestAssets, requestMyAssets, uploadAsset, $reset }
})
