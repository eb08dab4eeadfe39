import { defineStore } from 'pinia'
import { ref } from 'vue'
import * as P from '#protocol'
import { getImageType, type ImageSize, UPLOAD_SIZE } from '../images.ts'
import { Asset, assertIsQualifiedAsset, imageAssetKind } from '../model/creatables/asset.ts'
import { lookup } from '../model/lookup.ts'
import type { Owner } from '../model/owner.ts'
import { BoundaryBuilder } from '../requests/boundary.ts'
import { getRequester, requester } from '../identity/requester.ts'
import { AssetUploader } from '../requests/upload.ts'
import { describeError } from '../util/describeError.ts'
import { LocatedError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { creatableRequest, entityStore, setAll } from './entityStore.ts'
import { read } from '../requests/retry.ts'
import { registerReset } from './resetStores.ts'

interface UploadOptions {
  /** Image sizes to provide in addition to the default size. */
  sizes?: readonly ImageSize[]
  compress?: boolean
}

/** Adds the default size if the list lacks it. */
function withUploadSize(sizes: readonly ImageSize[]) {
  const [width, height] = UPLOAD_SIZE
  return sizes.some(size => size[0] === width && size[1] === height) ? sizes : [...sizes, UPLOAD_SIZE]
}

export const useAssetStore = defineStore('asset', () => {
  const { map: assets, ops } = entityStore('Asset', { check: assertIsQualifiedAsset, model: Asset, create: 'store' })

  /** Number of files that are being uploaded. */
  const uploading = ref(0)

  /** Sends a change. Without an ID, only `Create` is valid. */
  async function changeAsset(id: AnyId | null, change: P.Asset.AssetChange): Promise<P.Asset.AssetChange> {
    if (id === null && !change.IsOfKind('Create'))
      throw new LocatedError('Assets/changeAsset', 'Missing required asset id.')
    const assetId = new P.Id.AssetId(idValue(id ?? 0))
    const input = new P.Asset.ChangeAssetInput({ assetId, change, requester: getRequester() })
    const { change: changed } = await P.AssetChangeAsset(input)
    if (!changed) throw new LocatedError('assets/changeAsset', 'No change returned.')
    ops.applyAssetChange(assetId, changed)
    return changed
  }

  async function requestAssets(owner: Owner, boundary: P.Data.Boundary): Promise<void> {
    setAll((await read(P.AssetGetAssets, creatableRequest(boundary, owner))).values, ops.setAsset)
  }
  async function requestMyAssets(): Promise<void> {
    const activeId = requester.value?.identity.accountId
    const activeAccount = activeId ? lookup.account(activeId) : null
    if (!activeAccount) throw new LocatedError('Asset/requestMyAssets', 'No active account.')
    await requestAssets(activeAccount, BoundaryBuilder.All())
  }

  /**
   * Creates an asset and uploads its file. If only the upload fails, this rejects and the asset remains without a
   * picture.
   */
  async function uploadAsset(file: File, { sizes = [], compress = true }: UploadOptions = {}): Promise<Asset> {
    const kind = imageAssetKind(getImageType(file.type), withUploadSize(sizes))
    const requester = getRequester()
    const creator = P.Auth.Creator.AccountId(requester.identity.accountId)
    const change = await changeAsset(0, P.Asset.AssetChange.Create(new P.Asset.Asset({ creator, kind })))
    if (!change.IsOfKind('Create'))
      throw new LocatedError('assets/uploadAsset', 'Returned change is not a create asset change.')
    const { id, uuid } = change.value
    if (!id || !uuid)
      throw new LocatedError('assets/uploadAsset', 'Created asset is missing expected identification data.')
    uploading.value++
    try {
      await new AssetUploader(requester, id, file, { compress }).upload()
    } catch (error) {
      console.error(`Asset upload error: ${error instanceof Error ? error.message : describeError(error)}`)
      throw error
    } finally {
      uploading.value--
    }
    return ops.setAsset(change.value)
  }

  const $reset = () => assets.clear()
  return { assets, uploading, ...ops, changeAsset, requestAssets, requestMyAssets, uploadAsset, $reset }
})

registerReset('newSession', useAssetStore)
