import { defineStore } from 'pinia'
import type * as P from '#protocol'
import { type CreatableChange, type CreatableKind, readCreatableEvent } from '../model/creatableKinds.ts'
import { useAssetStore } from './asset.ts'
import { useCommerceStore } from './commerce.ts'
import { useExperienceStore } from './experience.ts'
import { useGalleryStore } from './gallery.ts'
import { changeListeners } from './changeListeners.ts'
import { useReactablesStore } from './reactables.ts'

/** Store operation that applies the changes of each kind. */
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

/** Passes changes of user-created entities to the stores that hold them. */
export const useCreatablesStore = defineStore('creatables', () => {
  /** Ignores events without an ID or a change. */
  function applyCreatableEvent(event: P.Creatable.CreatableEvent): void {
    const { row, id = null, change } = readCreatableEvent(event) ?? {}
    if (!row || id === null || !change) return
    const apply = OPERATIONS[row.kind]() as (id: number, change: CreatableChange) => void
    apply(id, change)
  }
  return { applyCreatableEvent }
})

changeListeners.account.add((_, change) => {
  if (change.IsOfKind('Creatable')) useCreatablesStore().applyCreatableEvent(change.value)
})
changeListeners.group.add((_, change) => {
  if (change.IsOfKind('Creatable')) useCreatablesStore().applyCreatableEvent(change.value)
})
