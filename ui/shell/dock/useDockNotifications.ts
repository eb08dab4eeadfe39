import { type DockItem, DockItemType } from '#client/navigation/dockItem.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'

/** Returns a function that checks whether an item of the dock has unread notifications. */
export function useDockNotifications() {
  const [accounts, notifications] = [useAccountStore(), useNotificationStore()]
  const isActive = (id: number) => id === accounts.activeAccount?.id

  /** Whether another profile has unread notifications from a group that the active profile doesn't belong to. */
  function hasUnreadElsewhere(accountId: number) {
    const [mine, theirs] = [accounts.activeAccount, accounts.getAccount(accountId)].map(account => account?.groupIds)
    const groups = [...notifications.groupNotificationAggregators.getSubMap(accountId, true)]
    return groups.some(([id, { hasAnyNotifications }]) => hasAnyNotifications && theirs?.has(id) && !mine?.has(id))
  }
  const tests = {
    [DockItemType.Group]: (id: number) =>
      accounts.activeAccount !== null &&
      notifications.getGroupNotificationAggregator(accounts.activeAccount.id, id).hasAnyNotifications,
    [DockItemType.Play]: () => false,
    /** An inactive profile also shows the notifications of its groups, since the dock doesn't contain these groups. */
    [DockItemType.Profile]: (id: number) =>
      notifications.getAccountNotificationAggregator(id).hasAnyNotifications ||
      (!isActive(id) && hasUnreadElsewhere(id)),
  }
  return { hasUnread: ({ type, id }: DockItem) => tests[type](id) }
}
