import { defineStore } from 'pinia'
import { computed, reactive } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { ArrayMap } from '../containers/arrayMap.ts'
import type { AppTracker, LastApp } from '../navigation/appTracker.ts'
import type { DockItem, DockItemType } from '../navigation/dockItem.ts'
import type { Visit } from '../navigation/routes.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { useAccountStore } from './account.ts'

/** The shortcuts at the side of the page, and where each of them leads. */
export const useDockStore = defineStore('dock', () => {
  /** By the account's id, the newest first. */
  const dockedItems = new ArrayMap<number, DockItem>({ reactive: true })
  /** By the profile's id, which is the account's. */
  const appTrackers = reactive(new Map()) as Map<number, AppTracker>

  /** The active profile first, then its items. */
  const myDockedItems = computed<DockItem[]>(unbuilt)
  const activeTracker = computed(() => {
    const { activeProfile } = useAccountStore()
    return (activeProfile && appTrackers.get(activeProfile.id)) ?? null
  })
  const lastApp = computed<LastApp | null>(() => activeTracker.value?.lastApp ?? null)
  const lastGroup = computed<number | null>(() => activeTracker.value?.lastGroup ?? null)

  /** Without an account, the active one is meant here and below. */
  const addDockedItem: (item: DockItem, accountId?: AnyId) => void = unbuilt
  const hasDockedItem: (type: DockItemType, id: AnyId, accountId?: AnyId) => boolean = unbuilt
  const modifyDockedItem: (type: DockItemType, id: AnyId, changes: { favorite?: boolean }, accountId?: AnyId) => void =
    unbuilt
  /** Favourites stay. */
  const removeDockedItem: (type: DockItemType, id: AnyId, accountId?: AnyId) => boolean = unbuilt
  const clearLastApp: (accountId?: AnyId) => void = unbuilt
  const getLastApp: (accountId?: AnyId) => LastApp | null = unbuilt
  const getLastRouteForGroup: (groupId: AnyId) => RouteLocationRaw = unbuilt
  const getLastRouteForMe: () => RouteLocationRaw = unbuilt
  const pushRoute: (route: Visit) => void = unbuilt

  function $reset() {
    dockedItems.clear()
    appTrackers.clear()
  }
  return {
    dockedItems,
    appTrackers,
    myDockedItems,
    lastApp,
    lastGroup,
    addDockedItem,
    hasDockedItem,
    modifyDockedItem,
    removeDockedItem,
    clearLastApp,
    getLastApp,
    getLastRouteForGroup,
    getLastRouteForMe,
    pushRoute,
    $reset,
  }
})
