import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { assertIsQualifiedGallery, Gallery } from '../model/creatables/gallery.ts'
import type { Owner } from '../model/owner.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { entityStore } from './core.ts'

export const useGalleryStore = defineStore('gallery', () => {
  const { map: galleries, ops } = entityStore('Gallery', {
    check: assertIsQualifiedGallery,
    model: Gallery,
    create: 'store',
  })
  const changeGallery: (id: AnyId, change: P.Asset.GalleryChange) => Promise<number> = unbuilt
  const createGallery: (owner: Owner, fields: { name: string; visibility: P.Common.Visibility }) => Promise<number> =
    unbuilt
  /** Those that are there come first. */
  const ensureGalleries: (owner: Owner, ids: Iterable<AnyId>) => Promise<Gallery[]> = unbuilt
  const requestGalleries: (owner: Owner, ids: Iterable<AnyId>) => Promise<Gallery[]> = unbuilt
  const $reset = () => galleries.clear()
  return { galleries, ...ops, changeGallery, createGallery, ensureGalleries, requestGalleries, $reset }
})
