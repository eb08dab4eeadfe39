import { computed } from 'vue'
import { isGroup } from '#client/model/owner.ts'
import { useCreatingEntity } from '#ui/kit/index.ts'

/** What is set to notify about the account or the group of the page. */
export function useNotificationPreferenceState() {
  const { creatingEntity, accountStore } = useCreatingEntity()
  const preferences = computed(() => {
    const [account, entity] = [accountStore.activeAccount, creatingEntity.value]
    if (!account || !entity) return null
    return isGroup(entity)
      ? (account.getGroupPreferences(entity.id)?.notificationPreferences ?? null)
      : account.notificationPreferences
  })
  const numberOfPreferences = computed(() => preferences.value?.numberOfPreferences ?? 0)
  const hasNotificationPreferences = computed(() => numberOfPreferences.value > 0)
  return { creatingEntity, preferences, numberOfPreferences, hasNotificationPreferences }
}
