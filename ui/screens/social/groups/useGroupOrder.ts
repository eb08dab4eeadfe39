import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'

/** Groups as they stand in the account's lists, one list after the other. */
export function useGroupOrder() {
  /** Each once, although several lists may have it. */
  const groupsOrder = computed(() => {
    const lists = useAccountStore().activeAccount?.groupLists ?? []
    return [...new Set(lists.flatMap(({ groupIds }) => [...groupIds]))]
  })
  const positions = computed(() => new Map(groupsOrder.value.map((id, at) => [id, at])))
  /** Sorts in place. Groups that are in no list come last, as they stood. */
  function sortByGroupOrder<T>(items: T[], groupIdOf: (item: T) => number): T[] {
    const position = (item: T) => positions.value.get(groupIdOf(item)) ?? positions.value.size
    return items.sort((a, b) => position(a) - position(b))
  }
  return { groupsOrder, sortByGroupOrder }
}
