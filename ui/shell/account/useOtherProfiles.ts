import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { usePreferencesStore } from '#client/stores/preferences.ts'

/** Returns the profiles that the user can switch to. */
export function useOtherProfiles() {
  const [accounts, preferences] = [useAccountStore(), usePreferencesStore()]
  return computed(() =>
    [...accounts.myProfiles.values()].filter(
      ({ id, isDeactivated }) =>
        id !== accounts.activeProfile?.id && (preferences.showDeactivatedProfiles || !isDeactivated),
    ),
  )
}
