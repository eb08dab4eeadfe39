import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'

/** Provides the order of groups in the account's lists, one list after the other. */
export function useGroupOrder() {
  /** Group IDs without duplicates, since several lists may contain the same group. */
  const groupsOrder = computed(() => {
    const lists = useAccountStore().activeAccount?.groupLists ?? []
    return [...new Set(lists.flatMap(({ groupIds }) => [...groupIds]))]
  })
  const positions = computed(() => new Map(groupsOrder.value.map((id, at) => [id, at])))
  /** Sorts in place. Unlisted groups come last, in their previous order. */
  function sortByGroupOrder<T>(items: T[], groupIdOf: (item: T) => number): T[] {
    const position = (item: T) => positions.value.get(groupIdOf(item)) ?? positions.value.size
    return items.sort((a, b) => position(a) - position(b))
  }
  return { groupsOrder, sortByGroupOrder }
}
