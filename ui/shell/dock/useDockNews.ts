import { type DockItem, DockItemType } from '#client/navigation/dockItem.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useNotificationStore } from '#client/stores/notification.ts'

/** Which entries of the dock have unread news. */
export function useDockNews() {
  const [accounts, news] = [useAccountStore(), useNotificationStore()]
  const isActive = (id: number) => id === accounts.activeAccount?.id

  /** Whether another profile has news from a group that the active one doesn't belong to, and so can't see itself. */
  function hasNewsElsewhere(accountId: number) {
    const [mine, theirs] = [accounts.activeAccount, accounts.getAccount(accountId)].map(account => account?.groupIds)
    const groups = [...news.groupNotificationAggregators.getSubMap(accountId, true)]
    return groups.some(([id, { hasAnyNotifications }]) => hasAnyNotifications && theirs?.has(id) && !mine?.has(id))
  }
  const tests = {
    [DockItemType.Group]: (id: number) =>
      accounts.activeAccount !== null &&
      news.getGroupNotificationAggregator(accounts.activeAccount.id, id).hasAnyNotifications,
    [DockItemType.Play]: () => false,
    /** Another profile of the user stands for its groups, which the dock doesn't show. */
    [DockItemType.Profile]: (id: number) =>
      news.getAccountNotificationAggregator(id).hasAnyNotifications || (!isActive(id) && hasNewsElsewhere(id)),
  }
  return { hasNews: ({ type, id }: DockItem) => tests[type](id) }
}
