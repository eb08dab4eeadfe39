import { computed, type Ref, watch } from 'vue'
import type { ChatHandler } from '#client/chat/handler.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'
import type { MessageWindow } from './useMessageWindow.ts'

/**
 * Marks notifications about deleted messages as seen when their chat is open, since these messages can't be scrolled
 * into view.
 */
export function useDeletedMessageNotifications(handler: Readonly<Ref<ChatHandler>>, { loaded }: MessageWindow) {
  const [accounts, notifications] = [useAccountStore(), useNotificationStore()]
  const deleted = computed(() => loaded.value.filter(({ state }) => state.isInactive))
  const ids = computed(() => {
    const [account, group] = [accounts.activeAccountId, handler.value.mentionContext]
    if (account === null || !group) return []
    const { groupMessages } = notifications.getGroupNotificationAggregator(account, group.id).notificationsByEntity
    const unread = groupMessages.getSubMap(group.id)
    // Without unread notifications, skip the search for deleted messages, of which there may be thousands to check.
    return unread?.size ? deleted.value.flatMap(({ id }) => [...(unread.get(id) ?? [])]) : []
  })
  watch(ids, found => found.length && notifications.queueReadReceipts(found), { immediate: true })
}
