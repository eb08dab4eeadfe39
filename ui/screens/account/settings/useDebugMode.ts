import { computed } from 'vue'
import { settings } from '#client/settings.ts'
import { useAccountStore } from '#client/stores/account.ts'

/** Provides whether the active account has access to developer features. */
export function useDebugMode() {
  const accounts = useAccountStore()
  const isDebugMode = computed(
    () => accounts.activeAccount !== null && settings.debugAccountIds.includes(accounts.activeAccount.id),
  )
  return { isDebugMode }
}
