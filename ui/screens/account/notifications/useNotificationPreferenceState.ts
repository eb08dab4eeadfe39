import { computed } from 'vue'
import type { Account } from '#client/model/account/account.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { useCreatingEntity } from '#ui/kit/group/useCreatingEntity.ts'

/** What an account has set to hear about itself or about one of its groups; null where nothing is stored. */
export function preferencesAbout(entity: Owner | null, account: Account | null) {
  if (!account || !entity) return null
  return isGroup(entity)
    ? (account.getGroupPreferences(entity.id)?.notificationPreferences ?? null)
    : account.notificationPreferences
}

/** What is set to notify about the account or the group of the page. */
export function useNotificationPreferenceState() {
  const { creatingEntity, accountStore } = useCreatingEntity()
  const preferences = computed(() => preferencesAbout(creatingEntity.value, accountStore.activeAccount))
  const numberOfPreferences = computed(() => preferences.value?.numberOfPreferences ?? 0)
  const hasNotificationPreferences = computed(() => numberOfPreferences.value > 0)
  return { accountStore, creatingEntity, numberOfPreferences, hasNotificationPreferences }
}
