import { defineStore } from 'pinia'
import { computed, markRaw, reactive, toRaw, watch } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import { ArrayMap } from '../containers/arrayMap.ts'
import { AppTracker, type LastApp } from '../navigation/appTracker.ts'
import { type DockItem, DockItemType, groupDockItem, profileDockItem } from '../navigation/dockItem.ts'
import { routeParamNumber } from '../navigation/params.ts'
import { friendsRoute, groupChatRoute, type VisitedRoute } from '../navigation/routes.ts'
import { LocatedError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { useAccountStore } from './account.ts'
import { useGroupStore } from './group.ts'

const isItem = (type: DockItemType, id: AnyId) => (item: DockItem) => item.type === type && item.id === idValue(id)

function ownerOf(location: string, accountId: AnyId | null | undefined = useAccountStore().activeAccount?.id) {
  if (accountId != null) return idValue(accountId)
  throw new LocatedError(
    location,
    "Account Id was not provided and there's no current active account, so no AccountId can be determined.",
  )
}

/** Shortcuts at the side of the page, and the routes that they open. */
export const useDockStore = defineStore('dock', () => {
  /** Keyed by account ID, newest item first. */
  const dockedItems = new ArrayMap<number, DockItem>({ reactive: true })
  /** Keyed by profile ID, which equals the account ID. */
  const appTrackers = reactive(new Map()) as Map<number, AppTracker>

  /** The active profile, followed by its docked items. */
  const myDockedItems = computed<DockItem[]>(() => {
    const { activeProfile } = useAccountStore()
    if (!activeProfile) return []
    const me = profileDockItem(activeProfile.id)
    return [me, ...dockedItems.filterArray(me.id, item => !isItem(me.type, me.id)(item))]
  })
  const trackerOf = (accountId: AnyId | null | undefined = useAccountStore().activeProfile?.id) =>
    (accountId != null && appTrackers.get(idValue(accountId))) || null
  const lastApp = computed<LastApp | null>(() => trackerOf()?.lastApp ?? null)
  const lastGroup = computed<number | null>(() => trackerOf()?.lastGroup ?? null)

  /** Adds an item unless it is docked already. `accountId` defaults to the active account, here and below. */
  function addDockedItem(item: DockItem, accountId?: AnyId) {
    if (!hasDockedItem(item.type, item.id, accountId))
      dockedItems.unshiftToArray(ownerOf('Dock/addDockedItem', accountId), item)
  }
  function hasDockedItem(type: DockItemType, id: AnyId, accountId?: AnyId): boolean {
    const items = dockedItems.getArray(ownerOf('Dock/hasDockedItem', accountId))
    // A baseline calls this a thousand times, so search the raw items. Reading the length is enough to track changes,
    // since items keep their type and ID.
    return items.length > 0 && toRaw(items).some(isItem(type, id))
  }
  function modifyDockedItem(type: DockItemType, id: AnyId, { favorite }: { favorite?: boolean }, accountId?: AnyId) {
    const item = dockedItems.findElement(ownerOf('Dock/modifyDockedItem', accountId), isItem(type, id))
    if (!item) console.debug(new LocatedError('Dock/modifyDockedItem', 'Docked item not found.'))
    else if (favorite !== undefined && type === DockItemType.Group) item.favorite = favorite
  }
  /** Removes an item unless it is a favorite. */
  function removeDockedItem(type: DockItemType, id: AnyId, accountId?: AnyId): boolean {
    const owner = ownerOf('Dock/removeDockedItem', accountId)
    const removed = dockedItems.removeElement(owner, item => isItem(type, id)(item) && !item.favorite)
    const last = getLastApp(owner)
    if (type === DockItemType.Group && last?.name === 'group' && last.id === idValue(id)) clearLastApp(owner)
    return removed
  }

  const clearLastApp = (accountId?: AnyId): void => trackerOf(accountId)?.clearLastApp()
  const getLastApp = (accountId?: AnyId): LastApp | null => trackerOf(accountId)?.lastApp ?? null
  const getLastRouteForGroup = (groupId: AnyId): RouteLocationRaw =>
    trackerOf()?.getLastRouteForGroup(groupId) ?? groupChatRoute(groupId)
  const getLastRouteForMe = (): RouteLocationRaw => trackerOf()?.getLastRouteForMe() ?? friendsRoute()

  /** Stores the visited page without its query, which may name a message or an item. */
  function pushRoute(route: VisitedRoute) {
    const { activeProfile } = useAccountStore()
    if (!activeProfile) return
    if (!appTrackers.has(activeProfile.id)) appTrackers.set(activeProfile.id, new AppTracker())
    const page = markRaw({ ...route, query: {}, fullPath: route.path + route.hash })
    appTrackers.get(activeProfile.id)!.pushRoute(page)
    const groupId = routeParamNumber(route, 'group')
    if (groupId !== null) addDockedItem(groupDockItem(groupId), activeProfile.id)
  }

  // Favorites are the account's pinned groups.
  watch(
    () => useAccountStore().activeAccount?.pinnedGroupIds,
    pinned => {
      const { activeAccount } = useAccountStore()
      if (!pinned || !activeAccount) return
      for (const id of pinned) {
        if (hasDockedItem(DockItemType.Group, id)) modifyDockedItem(DockItemType.Group, id, { favorite: true })
        else addDockedItem(groupDockItem(id, true))
      }
      for (const item of dockedItems.getArray(activeAccount.id))
        if (item.favorite && !activeAccount.getGroupPreferences(item.id)?.favorite) item.favorite = false
    },
    { immediate: true },
  )
  // Dock favorite groups again when the user rejoins them.
  const groupsSeen = new Map<number, Set<number>>()
  watch(
    () => [...useGroupStore().myGroups.keys()],
    ids => {
      const { activeAccount } = useAccountStore()
      if (!activeAccount) return
      const seen = groupsSeen.get(activeAccount.id)
      groupsSeen.set(activeAccount.id, new Set(ids))
      for (const id of ids)
        if (!seen?.has(id) && activeAccount.getGroupPreferences(id)?.favorite) addDockedItem(groupDockItem(id, true))
    },
    { immediate: true },
  )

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
