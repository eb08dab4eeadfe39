import { computed, type Ref, watch } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'

/** A message that was deleted can't come into sight: what was told about it counts as read once its chat is open. */
export function useDeletedNews(handler: Readonly<Ref<ChatHandler>>) {
  const [accounts, news] = [useAccountStore(), useNotificationStore()]
  const ids = computed(() => {
    const [account, group] = [accounts.activeAccountId, handler.value.mentionContext]
    if (account === null || !group) return []
    const { notificationsByEntity } = news.getGroupNotificationAggregator(account, group.id)
    const told = notificationsByEntity.groupMessages.getSubMap(group.id, true)
    return [...told].flatMap(([id, about]) =>
      about.size && handler.value.getMessage(id)?.state.isInactive ? [...about] : [],
    )
  })
  watch(ids, found => found.length && news.reportSeen(found), { immediate: true })
}
