import { defineStore } from 'pinia'
import { computed, reactive, ref } from 'vue'
import type * as P from '#protocol'
import { NestedMap } from '../containers/nestedMap.ts'
import type { NotificationAggregator } from '../model/notifications/aggregator.ts'
import type { NotificationItem } from '../model/notifications/item.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'

/** What happened while the user was elsewhere. */
export const useNotificationStore = defineStore('notification', () => {
  /** By the account's id, then by the notification's. */
  const notifications = new NestedMap<number, number, NotificationItem>({ reactive: true })
  const accountNotificationAggregators = reactive(new Map()) as Map<number, NotificationAggregator>
  /** By the account's id, then by the group's. */
  const groupNotificationAggregators = new NestedMap<number, number, NotificationAggregator>({ reactive: true })
  const requestedAccounts = new Set<number>()
  const loadingNotifications = ref(false)
  const viewAllNotifications = ref(false)

  /** Files one; `live` when it has just happened. */
  const setNotification: (accountId: AnyId, record: P.Notification.Notification, live: boolean) => NotificationItem =
    unbuilt
  const getAccountNotificationAggregator: (accountId: AnyId) => NotificationAggregator = unbuilt
  const getGroupNotificationAggregator: (accountId: AnyId, groupId: AnyId) => NotificationAggregator = unbuilt
  /** Without an account, the active one is meant here and below. */
  const getNotification: (id: AnyId, accountId?: AnyId) => NotificationItem | null = unbuilt
  const getNotificationsForGroup: (groupId: AnyId) => NotificationItem[] = unbuilt
  const myNotifications = computed<NotificationItem[]>(unbuilt)

  const markAsReadLocally: (accountId: AnyId, id: AnyId) => void = unbuilt
  const sendReadReceipts: (ids: AnyId[], accountId?: AnyId) => Promise<void> = unbuilt
  const clearNotificationsForGroup = (groupId: AnyId): Promise<void> =>
    sendReadReceipts(getNotificationsForGroup(groupId).map(({ id }) => id))
  const requestAllNotifications: (accountId: AnyId) => Promise<void> = unbuilt
  const requestNotification: (accountId: AnyId, id: AnyId) => Promise<NotificationItem> = unbuilt

  function $reset() {
    for (const held of [notifications, accountNotificationAggregators, groupNotificationAggregators, requestedAccounts])
      held.clear()
    viewAllNotifications.value = false
  }
  return {
    notifications,
    accountNotificationAggregators,
    groupNotificationAggregators,
    loadingNotifications,
    viewAllNotifications,
    setNotification,
    getAccountNotificationAggregator,
    getGroupNotificationAggregator,
    getNotification,
    getNotificationsForGroup,
    myNotifications,
    markAsReadLocally,
    sendReadReceipts,
    clearNotificationsForGroup,
    requestAllNotifications,
    requestNotification,
    $reset,
  }
})
