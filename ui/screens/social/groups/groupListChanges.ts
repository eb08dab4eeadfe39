import * as P from '#protocol'
import { useAccountStore } from '#client/stores/account.ts'

const { AccountChange, GroupListChange } = P.Account

/** Changes one of the lists in which the active account keeps its groups. */
export const changeGroupList = (listId: number, change: P.Account.GroupListChange) =>
  useAccountStore().updateAccount(
    AccountChange.GroupList(new P.Account.GroupListEvent(new P.Id.GroupListId(listId), change)),
  )

export const setListedGroups = (listId: number, groupIds: number[]) =>
  changeGroupList(listId, GroupListChange.GroupIdList(new P.Id.GroupIdList(groupIds.map(id => new P.Id.GroupId(id)))))

/** Which lists there are, and in which order. */
export const setGroupLists = (listIds: number[]) =>
  useAccountStore().updateAccount(
    AccountChange.GroupListIdList(new P.Id.GroupListIdList(listIds.map(id => new P.Id.GroupListId(id)))),
  )
