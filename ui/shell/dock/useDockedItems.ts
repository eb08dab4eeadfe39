import { computed } from 'vue'
import { type DockItem, DockItemType, profileDockItem } from '#client/navigation/dockItem.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { useGroupOrder } from '#ui/screens/social/groups/useGroupOrder.ts'
import { useOtherProfiles } from '../account/useOtherProfiles.ts'
import { useDockNotifications } from './useDockNotifications.ts'

interface SortedDockItems {
  groups: DockItem[]
  favorites: DockItem[]
  plays: DockItem[]
  profiles: DockItem[]
}

/** Returns the items of the dock by type. */
export function useDockedItems() {
  const [accounts, dock, groupStore] = [useAccountStore(), useDockStore(), useGroupStore()]
  const { hasUnread } = useDockNotifications()
  const otherProfiles = useOtherProfiles()
  const { sortByGroupOrder } = useGroupOrder()
  const dockedItems = computed(() => dock.myDockedItems)
  const isOther = (id: number) => accounts.isOneOfMyAccounts(id) && !accounts.isMyActiveAccount(id)
  /** The user's other profiles, which are shown only while they have unread notifications. */
  const others = computed(() => otherProfiles.value.map(({ id }) => profileDockItem(id)).filter(hasUnread))
  const sortedDockedItems = computed<SortedDockItems>(() => {
    const of = (type: DockItemType) => dockedItems.value.filter(item => item.type === type)
    // Skip groups that the user can't open: a notification about the removal from a group adds that group to the dock.
    const groups = of(DockItemType.Group).filter(({ id }) => groupStore.myGroups.has(id))
    return {
      groups: groups.filter(({ favorite }) => !favorite),
      favorites: sortByGroupOrder(
        groups.filter(({ favorite }) => favorite),
        ({ id }) => id,
      ),
      plays: of(DockItemType.Play),
      profiles: [...of(DockItemType.Profile).filter(({ id }) => !isOther(id)), ...others.value],
    }
  })
  return { dockedItems, sortedDockedItems }
}
