import * as P from '#protocol'
import { accountEvent } from '../calls/events.ts'
import type { Call } from '../calls/handler.ts'
import { defaultMemberPreferences } from '../defaultPreferences.ts'
import { notify } from '../notify.ts'

const { AccountChange, GroupPreferences, GroupsChange, GroupsEvent } = P.Account

/** Adds a group to an account's own list, from which its clients know that it is a member or invited. */
export function enterGroup(call: Call, accountId: number, groupId: P.Id.GroupId) {
  const preferences = new GroupPreferences({ notificationPreferences: defaultMemberPreferences() })
  changeGroups(call, accountId, groupId, GroupsChange.Insert(preferences), groups => groups.add(groupId, preferences))
}

export function leaveGroup(call: Call, accountId: number, groupId: P.Id.GroupId) {
  changeGroups(call, accountId, groupId, GroupsChange.Remove(), groups => groups.delete(groupId))
}

function changeGroups(
  call: Call,
  accountId: number,
  groupId: P.Id.GroupId,
  change: P.Account.GroupsChange,
  apply: (groups: P.Account.Groups) => void,
) {
  const account = call.data.accounts.get(accountId)
  if (!account) return
  apply((account.groups ??= new P.Account.Groups()))
  call.data.accounts.put(accountId, account)
  const event = accountEvent(call, accountId, AccountChange.Groups(new GroupsEvent(groupId, change)))
  call.sendEvent([accountId], P.Aggregate.BootEvent.Account(event))
  notify(call, [accountId], P.Notification.NotificationKind.AccountEvent(event))
}
