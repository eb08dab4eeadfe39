import { defineStore } from 'pinia'
import * as P from '#protocol'
import { assertIsQualifiedGallery, Gallery } from '../model/creatables/gallery.ts'
import { creatorOf, type Owner } from '../model/owner.ts'
import { BoundaryBuilder } from '../requests/boundary.ts'
import { getRequester } from '../identity/requester.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { creatableRequest, entityStore, getOrRequest, requireIdAndChange, setAll } from './entityStore.ts'
import { read } from '../requests/retry.ts'
import { registerReset } from './resetStores.ts'

export const useGalleryStore = defineStore('gallery', () => {
  const { map: galleries, ops } = entityStore('Gallery', {
    check: assertIsQualifiedGallery,
    model: Gallery,
    create: 'store',
  })

  async function changeGallery(galleryId: AnyId, change: P.Asset.GalleryChange): Promise<number> {
    const event = await P.AssetChangeGallery(
      new P.Asset.ChangeGalleryInput({
        change,
        galleryId: new P.Id.GalleryId(idValue(galleryId)),
        requester: getRequester(),
      }),
    )
    const changed = requireIdAndChange(event, 'galleryId', 'Gallery/changeGallery', 'Event lacks required data.')
    ops.applyGalleryChange(changed.id, changed.change)
    return changed.id.value
  }
  function createGallery(
    owner: Owner,
    { name, visibility }: { name: string; visibility: P.Common.Visibility },
  ): Promise<number> {
    const record = new P.Asset.Gallery({
      creator: creatorOf(owner),
      name: new P.Common.Name(name),
      state: P.Common.State.Active(),
      visibility,
    })
    return changeGallery(0, P.Asset.GalleryChange.Create(record))
  }

  async function requestGalleries(owner: Owner, ids: Iterable<AnyId>): Promise<Gallery[]> {
    const { values } = await read(P.AssetGetGalleries, creatableRequest(BoundaryBuilder.Random(ids), owner))
    return setAll(values, ops.setGallery)
  }
  const ensureGalleries = (owner: Owner, ids: Iterable<AnyId>): Promise<Gallery[]> =>
    getOrRequest(ids, ops.getGallery, missing => requestGalleries(owner, missing))

  const $reset = () => galleries.clear()
  return { galleries, ...ops, changeGallery, createGallery, ensureGalleries, requestGalleries, $reset }
})

registerReset('signOut', useGalleryStore)
