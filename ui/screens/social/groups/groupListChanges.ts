import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'

const { AccountChange, GroupListChange } = P.Account

/** Changes a group list of an account. Here and below, the account is the active one by default. */
export const changeGroupList = (listId: number, change: P.Account.GroupListChange, accountId?: number) =>
  useAccountStore().updateAccount(
    AccountChange.GroupList(new P.Account.GroupListEvent(new P.Id.GroupListId(listId), change)),
    accountId,
  )

export const setListedGroups = (listId: number, groupIds: number[], accountId?: number) =>
  changeGroupList(
    listId,
    GroupListChange.GroupIdList(new P.Id.GroupIdList(groupIds.map(id => new P.Id.GroupId(id)))),
    accountId,
  )

/** Sets the group lists of an account and their order. */
export const setGroupLists = (listIds: number[], accountId?: number) =>
  useAccountStore().updateAccount(
    AccountChange.GroupListIdList(new P.Id.GroupListIdList(listIds.map(id => new P.Id.GroupListId(id)))),
    accountId,
  )
