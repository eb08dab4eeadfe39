import { computed } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { config } from '#ui/kit/base/config.ts'

/** Whether the active account sees the developer page. */
export function useDebugMode() {
  const accounts = useAccountStore()
  const isDebugMode = computed(
    () => accounts.activeAccount !== null && config.debugAccountIds.includes(accounts.activeAccount.id),
  )
  return { isDebugMode }
}
