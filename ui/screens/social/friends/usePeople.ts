import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { filterMap } from '#client/util/lists.ts'
import { useEnsureProfiles } from '#ui/kit/profile/useEnsureProfiles.ts'

/** The profiles of these accounts. Those that the page has not met yet are fetched, and join when they arrive. */
export function usePeople(accountIds: () => Iterable<number>) {
  const { getProfile } = useAccountStore()
  useEnsureProfiles(accountIds)
  return computed(() => filterMap(accountIds(), getProfile))
}
