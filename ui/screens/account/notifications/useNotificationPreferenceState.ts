import { computed } from 'vue'
import type { Account } from '#client/model/account/account.ts'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { useCreatingEntity } from '#ui/kit/group/useCreatingEntity.ts'

/** Returns an account's notification preferences for itself or one of its groups; null if none are stored. */
export function preferencesAbout(entity: Owner | null, account: Account | null) {
  if (!account || !entity) return null
  return isGroup(entity)
    ? (account.getGroupPreferences(entity.id)?.notificationPreferences ?? null)
    : account.notificationPreferences
}

/** Provides the notification preferences for the account or group of the page. */
export function useNotificationPreferenceState() {
  const { creatingEntity, accountStore } = useCreatingEntity()
  const preferences = computed(() => preferencesAbout(creatingEntity.value, accountStore.activeAccount))
  const numberOfPreferences = computed(() => preferences.value?.numberOfPreferences ?? 0)
  const hasNotificationPreferences = computed(() => numberOfPreferences.value > 0)
  return { accountStore, creatingEntity, numberOfPreferences, hasNotificationPreferences }
}
