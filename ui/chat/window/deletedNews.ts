import { computed, type Ref, watch } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/** A message that was deleted can't come into sight: what was told about it counts as read once its chat is open. */
export function useDeletedNews(handler: Readonly<Ref<ChatHandler>>, { loaded }: MessageWindow) {
  const [accounts, news] = [useAccountStore(), useNotificationStore()]
  const deleted = computed(() => loaded.value.filter(({ state }) => state.isInactive))
  const ids = computed(() => {
    const [account, group] = [accounts.activeAccountId, handler.value.mentionContext]
    if (account === null || !group) return []
    const { groupMessages } = news.getGroupNotificationAggregator(account, group.id).notificationsByEntity
    return deleted.value.flatMap(({ id }) => [...(groupMessages.get(group.id, id) ?? [])])
  })
  watch(ids, found => found.length && news.reportSeen(found), { immediate: true })
}
