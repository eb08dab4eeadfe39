import { computed } from 'vue'
import { type DockItem, DockItemType } from '#client/navigation/dockItem.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'

interface SortedDockItems {
  groups: DockItem[]
  favorites: DockItem[]
  plays: DockItem[]
  profiles: DockItem[]
}

/** Groups as they stand in the account's lists, one list after the other. */
export function useGroupOrder() {
  const groupsOrder = computed(
    () => useAccountStore().activeAccount?.groupLists.flatMap(({ groupIds }) => [...groupIds]) ?? [],
  )
  /** Sorts in place. Groups that are in no list come last, as they stood. */
  function sortByGroupOrder<T>(items: T[], groupIdOf: (item: T) => number): T[] {
    const order = groupsOrder.value
    const position = (item: T) => {
      const found = order.indexOf(groupIdOf(item))
      return found === -1 ? order.length : found
    }
    return items.sort((a, b) => position(a) - position(b))
  }
  return { groupsOrder, sortByGroupOrder }
}

/** What the dock shows, by its kind. */
export function useDockedItems() {
  const [dock, groupStore] = [useDockStore(), useGroupStore()]
  const { sortByGroupOrder } = useGroupOrder()
  const dockedItems = computed(() => dock.myDockedItems)
  const sortedDockedItems = computed<SortedDockItems>(() => {
    const of = (type: DockItemType) => dockedItems.value.filter(item => item.type === type)
    // The news that one was removed from a group docks a group that can no longer be opened.
    const groups = of(DockItemType.Group).filter(({ id }) => groupStore.myGroups.has(id))
    return {
      groups: groups.filter(({ favorite }) => !favorite),
      favorites: sortByGroupOrder(
        groups.filter(({ favorite }) => favorite),
        ({ id }) => id,
      ),
      plays: of(DockItemType.Play),
      profiles: of(DockItemType.Profile),
    }
  })
  return { dockedItems, sortedDockedItems }
}
