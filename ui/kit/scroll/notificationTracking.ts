import { computed, nextTick, onMounted, onScopeDispose, type Ref, watch } from 'vue'
import { Group } from '#client/model/group/group.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import { logError } from '#client/util/errors.ts'
import { useCreatingEntity } from '../group/useCreatingEntity.ts'
import { injectScrollVisibilityContext } from './visibility.ts'

function isInside(element: HTMLElement, container: HTMLElement) {
  const [inner, outer] = [element.getBoundingClientRect(), container.getBoundingClientRect()]
  return (
    inner.top >= outer.top && inner.left >= outer.left && inner.bottom <= outer.bottom && inner.right <= outer.right
  )
}

/** The notifications about an entity count as read once its element is seen. */
export function useEntityNotificationTracking(
  entity: Readonly<Ref<object | null | undefined>>,
  element: Readonly<Ref<HTMLElement | null>>,
) {
  const store = useNotificationStore()
  const { accountStore, creatingEntity } = useCreatingEntity()
  const { observeVisibility, scrollingContainer } = injectScrollVisibilityContext()

  const notifications = computed(() => {
    const { activeAccount } = accountStore
    if (!activeAccount || !entity.value) return []
    const aggregator =
      creatingEntity.value instanceof Group
        ? store.getGroupNotificationAggregator(activeAccount.id, creatingEntity.value.id)
        : store.getAccountNotificationAggregator(activeAccount.id)
    return aggregator.getNotificationsForEntity(entity.value)
  })

  const underway = new Set<number>()
  async function markAsRead() {
    const ids = notifications.value.map(({ id }) => id).filter(id => !underway.has(id))
    if (!ids.length) return
    for (const id of ids) underway.add(id)
    try {
      await store.sendReadReceipts(ids)
    } catch (error) {
      logError(error)
    } finally {
      for (const id of ids) underway.delete(id)
    }
  }

  let unobserve: (() => void) | undefined
  const stop = () => {
    unobserve?.()
    unobserve = undefined
  }
  watch(
    [() => notifications.value.length > 0, element],
    ([hasNotifications, shown]) => {
      stop()
      if (hasNotifications && shown)
        ({ unobserve } = observeVisibility(shown, visible => {
          if (visible) void markAsRead()
        }))
    },
    { immediate: true },
  )
  onScopeDispose(stop)

  onMounted(async () => {
    await nextTick()
    if (!notifications.value.length) return
    const [container, shown] = [scrollingContainer.value, element.value]
    if (container && shown?.checkVisibility() && isInside(shown, container)) await markAsRead()
  })
}
