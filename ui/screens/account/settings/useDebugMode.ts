import { computed } from 'vue'
import { settings } from '#client/settings.ts'
import { useAccountStore } from '#client/stores/account.ts'

/** Whether the active account sees the developer page. */
export function useDebugMode() {
  const accounts = useAccountStore()
  const isDebugMode = computed(
    () => accounts.activeAccount !== null && settings.debugAccountIds.includes(accounts.activeAccount.id),
  )
  return { isDebugMode }
}
