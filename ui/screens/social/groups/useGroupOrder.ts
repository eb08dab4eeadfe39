import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'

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
