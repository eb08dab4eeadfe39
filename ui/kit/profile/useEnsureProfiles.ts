import { type MaybeRefOrGetter, toValue, watch } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { type AnyId, idValue } from '#client/util/ids.ts'
import { logError } from '#client/util/errors.ts'

/** Loads the missing profiles of these accounts, each with its own request. */
export function useEnsureProfiles(accountIds: MaybeRefOrGetter<Iterable<AnyId>>) {
  const store = useAccountStore()
  watch(
    () => Array.from(toValue(accountIds), idValue).join(),
    ids => {
      for (const id of ids ? ids.split(',').map(Number) : [])
        if (!store.getProfile(id)) store.requestProfile(id).catch(logError)
    },
    { immediate: true },
  )
}
