import { createSharedComposable, useDocumentVisibility } from '@vueuse/core'
import { computed, onScopeDispose, type Ref, ref, watch } from 'vue'
import { Group } from '#client/model/group/group.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { useCreatingEntity } from '../group/useCreatingEntity.ts'
import { injectScrollVisibilityContext } from './visibility.ts'

/** Returns the unread notifications of the group whose page is open, or else those of the user. */
export const useUnreadNotifications = createSharedComposable(() => {
  const store = useNotificationStore()
  const { accountStore, creatingEntity } = useCreatingEntity()
  return computed(() => {
    const [account, owner] = [accountStore.activeAccount, creatingEntity.value]
    if (!account) return null
    return owner instanceof Group
      ? store.getGroupNotificationAggregator(account.id, owner.id)
      : store.getAccountNotificationAggregator(account.id)
  })
})
/** Whether a drawer covers the page in a narrow window. */
export const isPageCovered = ref(false)
const useIsPageSeen = createSharedComposable(() => {
  const visibility = useDocumentVisibility()
  return computed(() => visibility.value === 'visible' && !isPageCovered.value)
})

/** Marks the notifications about an entity as read when its element is in view and the page is visible. */
export function useEntityNotificationTracking(
  entity: Readonly<Ref<object | null | undefined>>,
  element: Readonly<Ref<HTMLElement | null>>,
) {
  const { queueReadReceipts } = useNotificationStore()
  const { observeVisibility } = injectScrollVisibilityContext()
  const [aggregator, isPageSeen] = [useUnreadNotifications(), useIsPageSeen()]

  const unread = computed(() => {
    const found = entity.value && aggregator.value?.getNotificationsForEntity(entity.value)
    return found ? found.map(({ id }) => id) : []
  })

  const isInSight = ref(false)
  let unobserve: (() => void) | undefined
  function stop() {
    unobserve?.()
    unobserve = undefined
    isInSight.value = false
  }
  watch(
    [() => unread.value.length > 0, element],
    ([hasUnread, shown]) => {
      stop()
      if (hasUnread && shown) ({ unobserve } = observeVisibility(shown, visible => (isInSight.value = visible)))
    },
    { immediate: true },
  )
  onScopeDispose(stop)

  watch([unread, isInSight, isPageSeen], ([ids, inSight, pageSeen]) => {
    if (ids.length && inSight && pageSeen) queueReadReceipts(ids)
  })
}
