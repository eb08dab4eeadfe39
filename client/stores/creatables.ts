import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { type CreatableChange, type CreatableKind, readCreatableEvent } from '../model/kinds.ts'
import { useAssetStore } from './asset.ts'
import { useCommerceStore } from './commerce.ts'
import { useExperienceStore } from './experience.ts'
import { useGalleryStore } from './gallery.ts'
import { passOn } from './passOn.ts'
import { useReactablesStore } from './reactables.ts'

/** The operation that takes the changes of each kind. */
const OPERATIONS: { [K in CreatableKind]: () => (id: number, change: CreatableChange<K>) => void } = {
  Asset: () => useAssetStore().applyAssetChange,
  Catalog: () => useCommerceStore().applyCatalogChange,
  Creation: () => useExperienceStore().applyExperienceChange,
  CreationList: () => useExperienceStore().applyExperienceListChange,
  Emoji: () => useReactablesStore().applyEmojiChange,
  Gallery: () => useGalleryStore().applyGalleryChange,
  Library: () => useCommerceStore().applyLibraryChange,
  Order: () => useCommerceStore().applyOrderChange,
  Product: () => useCommerceStore().applyProductChange,
  Reactables: () => useReactablesStore().applyReactablesChange,
  Wallet: () => useCommerceStore().applyWalletChange,
}

/** Brings the change of anything created to the store that holds it. */
export const useCreatablesStore = defineStore('creatables', () => {
  /** An event without an id or a change is dropped. */
  function applyCreatableEvent(event: P.Creatable.CreatableEvent): void {
    const { row, id = null, change } = readCreatableEvent(event) ?? {}
    if (!row || id === null || !change) return
    const apply = OPERATIONS[row.kind]() as (id: number, change: CreatableChange) => void
    apply(id, change)
  }
  return { applyCreatableEvent }
})

passOn.account.add((_, change) => {
  if (change.IsOfKind('Creatable')) useCreatablesStore().applyCreatableEvent(change.value)
})
passOn.group.add((_, change) => {
  if (change.IsOfKind('Creatable')) useCreatablesStore().applyCreatableEvent(change.value)
})
