import { defineStore } from 'pinia'
import { computed, reactive, ref, watch } from 'vue'
import * as P from '#protocol'
import { NestedMap } from '../containers/nestedMap.ts'
import { NotificationAggregator } from '../model/notifications/aggregator.ts'
import { assertIsQualifiedNotification, NotificationItem } from '../model/notifications/item.ts'
import { isOnlyInNotificationList, isOptIn } from '../model/notifications/page.ts'
import { NotificationLevel } from '../model/preferences.ts'
import { groupDockItem, profileDockItem } from '../navigation/dockItem.ts'
import { BoundaryBuilder, toValueIdSet } from '../requests/boundary.ts'
import { getRequester } from '../identity/requester.ts'
import { singleFlight } from '../requests/singleFlight.ts'
import { LocatedError, logError } from '../util/errors.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { useAccountStore } from './account.ts'
import { setAll } from './entityStore.ts'
import { useDockStore } from './dock.ts'
import { read } from '../requests/retry.ts'
import { getSubjectVisibility, type SubjectVisibility } from './notification/subjectVisibility.ts'
import { isPageHidden, onNextUserActivity } from './notification/userActivity.ts'
import { isOutdated, outdatedDependencies } from './notification/outdated.ts'
import { createReceiptBatcher } from './notification/receipts.ts'
import { changeListeners } from './changeListeners.ts'
import { useRouteStore } from './route.ts'
import { useSoundStore } from './sound.ts'
import { registerReset } from './resetStores.ts'

function playSound() {
  try {
    useSoundStore().playNotificationSound()
  } catch (error) {
    logError(error)
  }
}

/** Minimum number of notifications in a list; shorter lists load more. */
const SHORT_LIST = 20

/** The notifications of the user's accounts, and the counts of unread ones. */
export const useNotificationStore = defineStore('notification', () => {
  /** Keyed by account ID, then by notification ID. */
  const notifications = new NestedMap<number, number, NotificationItem>({ reactive: true })
  const accountNotificationAggregators = reactive(new Map()) as Map<number, NotificationAggregator>
  /** Keyed by account ID, then by group ID. */
  const groupNotificationAggregators = new NestedMap<number, number, NotificationAggregator>({ reactive: true })
  /** Number of latest notifications that are loaded, keyed by account ID; `Infinity` if all are. */
  const fetched = new Map<number, number>()
  const loadingNotifications = ref(false)
  const viewAllNotifications = ref(false)

  const activeId = () => useAccountStore().activeAccount?.id ?? null

  function getAccountNotificationAggregator(accountId: AnyId): NotificationAggregator {
    const id = idValue(accountId)
    if (!accountNotificationAggregators.has(id)) accountNotificationAggregators.set(id, new NotificationAggregator())
    return accountNotificationAggregators.get(id)!
  }
  function getGroupNotificationAggregator(accountId: AnyId, groupId: AnyId): NotificationAggregator {
    const path = [idValue(accountId), idValue(groupId)] as const
    if (!groupNotificationAggregators.hasSubValue(...path))
      groupNotificationAggregators.set(...path, new NotificationAggregator())
    return groupNotificationAggregators.get(...path)!
  }
  /** Returns the aggregator that counts a notification while it is unread, or null if its group is unknown. */
  function aggregatorOf(accountId: AnyId, { kind }: NotificationItem) {
    if (kind.IsOfKind('AccountEvent')) return getAccountNotificationAggregator(accountId)
    const { groupId } = kind.value as P.Group.GroupEvent
    return groupId ? getGroupNotificationAggregator(accountId, groupId) : null
  }

  /** Stores a notification. `live` is true if it has just happened. */
  function setNotification(accountId: AnyId, record: P.Notification.Notification, live: boolean): NotificationItem {
    const item = storeItem(accountId, record, live)
    dock(accountId, [item])
    return getNotification(item.id, accountId)!
  }
  /**
   * Stores a notification and returns its non-reactive item, which is faster for the thousands at the start of a
   * session.
   */
  function storeItem(accountId: AnyId, record: P.Notification.Notification, live: boolean): NotificationItem {
    assertIsQualifiedNotification(record)
    const item = new NotificationItem(record)
    notifications.set(idValue(accountId), item.id, item)
    const aggregator = aggregatorOf(accountId, item)
    if (!aggregator) return item
    if (item.level === NotificationLevel.None && isOptIn(item.kind)) item.markAsRead()
    const visibility = getSubjectVisibility(item.kind)
    // For other profiles, the page shows only messages in chats that the active profile belongs to as well.
    const isHidden =
      idValue(accountId) !== activeId() && (visibility === 'visible' || isOnlyInNotificationList(item.kind))
    playSoundOrMarkAsRead(item, isHidden ? 'hidden' : visibility, live)
    if (item.read) aggregator.removeNotification(item.id)
    else aggregator.addNotification(item)
    return item
  }
  function storeItems(accountId: AnyId, records: P.Notification.Notification[]) {
    const items = setAll(records, record => storeItem(accountId, record, false))
    dismissOutdated(accountId, items)
    dock(accountId, items)
  }
  /**
   * Docks groups with unread notifications for the notified profile, and profiles with unread notifications of their
   * own for the active one.
   */
  function dock(accountId: AnyId, items: NotificationItem[]) {
    const unread = items.flatMap(({ kind, read }) => (read ? [] : kind))
    const groupIds = unread.map(kind => kind.IsOfKind('GroupEvent') && kind.value.groupId?.value)
    for (const id of new Set(groupIds)) if (id) useDockStore().addDockedItem(groupDockItem(id), accountId)
    if (activeId() !== null && unread.some(({ is }) => is === 'AccountEvent'))
      useDockStore().addDockedItem(profileDockItem(accountId))
  }

  /**
   * Plays a sound for a new notification that the page doesn't show, and reports visible ones as read. Older ones wait
   * for user input, since the user may be away when a session starts.
   */
  function playSoundOrMarkAsRead(item: NotificationItem, visibility: SubjectVisibility, live: boolean) {
    if (item.read) return
    const isHidden = isPageHidden()
    if (live && (visibility === 'hidden' || isHidden)) playSound()
    if (visibility !== 'visible') return
    if (live && !isHidden) queueReadReceipts([item.id])
    else markVisibleAsReadOnActivity()
  }

  /** Reports notifications of the active account as read, batched with others. */
  function queueReadReceipts(ids: number[]) {
    const accountId = activeId()
    if (accountId !== null) receipts.add(accountId, ids)
  }
  /** Reports all notifications as read whose subject the current page shows. */
  function markVisibleAsRead() {
    const openGroupId = useRouteStore().getGroupId()
    // Most unread notifications are messages in other groups. This check skips them quickly.
    const isElsewhere = (kind: P.Notification.NotificationKind) =>
      kind.IsOfKind('GroupEvent') && kind.value.change?.is === 'Chat' && kind.value.groupId?.value !== openGroupId
    const visible = findNotifications(kind => !isElsewhere(kind) && getSubjectVisibility(kind) === 'visible')
    queueReadReceipts(visible.flatMap(({ id, read }) => (read ? [] : id)))
  }
  watch(() => useRouteStore().currentRoute, markVisibleAsRead)
  let waitsForActivity = false
  function markVisibleAsReadOnActivity() {
    if (waitsForActivity) return
    waitsForActivity = true
    onNextUserActivity(() => {
      waitsForActivity = false
      markVisibleAsRead()
    })
  }

  /** Returns a notification. `accountId` defaults to the active account, here and below. */
  function getNotification(id: AnyId, accountId: AnyId | null = activeId()): NotificationItem | null {
    return accountId === null ? null : notifications.get(idValue(accountId), idValue(id))
  }
  /** Returns the account's notifications that pass the test, read or unread. */
  function findNotifications(test: (kind: P.Notification.NotificationKind) => boolean, id = activeId()) {
    return id === null ? [] : [...notifications.getSubMap(id, true).values()].filter(({ kind }) => test(kind))
  }
  const getNotificationsForGroup = (groupId: AnyId, accountId = activeId()): NotificationItem[] =>
    findNotifications(kind => kind.IsOfKind('GroupEvent') && kind.value.groupId?.value === idValue(groupId), accountId)
  const getNotificationsForAccount = (accountId = activeId()) =>
    findNotifications(kind => kind.is === 'AccountEvent', accountId)
  const myNotifications = computed<NotificationItem[]>(() => getNotificationsForAccount())

  function markAsReadLocally(accountId: AnyId, id: AnyId) {
    const item = getNotification(id, accountId)
    if (!item) return
    item.markAsRead()
    aggregatorOf(accountId, item)?.removeNotification(item.id)
  }
  /** Marks notifications as read on all devices, since there is nothing left that they could open. */
  function dismiss(accountId: number, ids: number[]) {
    for (const id of ids) markAsReadLocally(accountId, id)
    receipts.add(accountId, ids)
  }
  function dismissOutdated(accountId: AnyId, items = findNotifications(() => true, idValue(accountId))) {
    const account = useAccountStore().getAccount(accountId)
    const outdated = account ? items.filter(({ kind, read }) => !read && isOutdated(kind, account)) : []
    const ids = outdated.map(({ id }) => id)
    dismiss(idValue(accountId), ids)
  }
  watch(
    () => Array.from(useAccountStore().myAccounts.values(), outdatedDependencies),
    () => {
      for (const id of useAccountStore().myAccounts.keys()) dismissOutdated(id)
    },
  )
  function dismissForMessage(groupId: AnyId, messageId: AnyId) {
    for (const accountId of useAccountStore().myAccounts.keys()) {
      const { groupMessages } = getGroupNotificationAggregator(accountId, groupId).notificationsByEntity
      dismiss(accountId, [...(groupMessages.get(idValue(groupId), idValue(messageId)) ?? [])])
    }
  }
  /**
   * Stores all unread notifications at the start of a session. Marks the others as read, since another device read them
   * during an outage.
   */
  function replaceUnread(accountId: AnyId, records: P.Notification.Notification[]) {
    const unread = new Set(records.map(({ id }) => id?.value))
    for (const { id, read } of notifications.getSubMap(idValue(accountId), true).values())
      if (!read && !unread.has(id)) markAsReadLocally(accountId, id)
    storeItems(accountId, records)
  }
  async function sendReadReceipts(ids: AnyId[], accountId: AnyId | null = activeId()): Promise<void> {
    if (accountId === null) return
    const read = P.Common.EntriesChange.Remove(toValueIdSet(ids))
    await useAccountStore().updateAccount(P.Account.AccountChange.UnreadNotificationIds(read), accountId)
    for (const id of ids) markAsReadLocally(accountId, id)
  }
  const receipts = createReceiptBatcher(sendReadReceipts)
  /** Marks a group's notifications as read. Batches the receipts, since hundreds of groups may be cleared at once. */
  async function clearNotificationsForGroup(groupId: AnyId): Promise<void> {
    const accountId = activeId()
    if (accountId !== null) queueReadReceipts(getGroupNotificationAggregator(accountId, groupId).getNotificationIds())
  }

  const request = (boundary: P.Data.Boundary) =>
    read(
      P.NotificationGetNotifications,
      new P.Notification.GetNotificationsInput({ boundary, requester: getRequester() }),
    )
  const requestList = singleFlight(async (accountId: number) => {
    const held = fetched.get(accountId) ?? 0
    const wanted = held * 4 || 100
    loadingNotifications.value = true
    try {
      const { values } = await request(BoundaryBuilder.Last(wanted))
      const older = values.slice(0, Math.max(0, values.length - held))
      storeItems(accountId, older)
      fetched.set(accountId, values.length < wanted ? Infinity : wanted)
    } finally {
      loadingNotifications.value = false
    }
  })
  /**
   * Loads the latest notifications once for each account, then more until the list of the account or the group is long
   * enough. A busy group may fill the first hundred alone.
   */
  async function requestAllNotifications(account: AnyId, groupId: AnyId | null = null): Promise<void> {
    const accountId = idValue(account)
    const list = () =>
      groupId === null ? getNotificationsForAccount(accountId) : getNotificationsForGroup(groupId, accountId)
    const isShort = () => accountId === activeId() && list().length < SHORT_LIST
    while (!fetched.has(accountId) || (fetched.get(accountId) !== Infinity && isShort())) await requestList(accountId)
  }
  async function requestNotification(accountId: AnyId, id: AnyId): Promise<NotificationItem> {
    const { values } = await request(BoundaryBuilder.At(id))
    if (values.length !== 1) throw new LocatedError('Notification/requestNotification', 'No notification returned.')
    return setNotification(accountId, values[0]!, false)
  }

  function $reset() {
    for (const held of [notifications, accountNotificationAggregators, groupNotificationAggregators, fetched])
      held.clear()
    receipts.clear()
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
    replaceUnread,
    sendReadReceipts,
    queueReadReceipts,
    dismissForMessage,
    clearNotificationsForGroup,
    requestAllNotifications,
    requestNotification,
    $reset,
  }
})

registerReset('newSession', useNotificationStore)
changeListeners.account.add((accountId, change) => {
  if (!change.IsOfKind('UnreadNotificationIds') || change.value.is !== 'Remove') return
  for (const id of change.value.value) useNotificationStore().markAsReadLocally(accountId, id)
})
changeListeners.group.add((groupId, change) => {
  const deletedId = change.IsOfKind('Chat') && deletedMessageId(change.value)
  if (deletedId) useNotificationStore().dismissForMessage(groupId, deletedId)
})

function deletedMessageId({ change }: P.Chat.ChatEvent) {
  const written = change.IsOfKind('Messages') ? change.value : null
  if (!written?.IsOfKind('Message')) return null
  const { messageId, change: step }: P.Chat.MessageEvent = written.value
  return step.IsOfKind('State') && step.value.is === 'Inactive' ? messageId : null
}
