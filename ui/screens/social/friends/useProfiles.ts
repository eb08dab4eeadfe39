import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { filterMap } from '#client/util/lists.ts'
import { useEnsureProfiles } from '#ui/kit/profile/useEnsureProfiles.ts'

/** Returns the profiles of accounts. Missing profiles are requested, and added when they have loaded. */
export function useProfiles(accountIds: () => Iterable<number>) {
  const { getProfile } = useAccountStore()
  useEnsureProfiles(accountIds)
  return computed(() => filterMap(accountIds(), getProfile))
}
