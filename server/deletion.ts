import * as P from '#protocol'
import { deleteOwnedEntities, deletePictures } from './ownedEntities.ts'
import { sendProfileChange } from './calls/accounts.ts'
import { friendCalls } from './calls/friends.ts'
import type { Call } from './calls/handler.ts'
import { memberCalls } from './calls/members.ts'
import { isSameOwner } from './creatables/owners.ts'
import { accountsOf } from './people/people.ts'
import { hasJoined, hasOwner } from './people/rights.ts'

const { AccountState, FriendChange, ProfileChange } = P.Account
const { MemberChange } = P.Group

/**
 * Deletes an e-mail record and all its accounts. What they wrote in groups or sold to others remains, under the name of
 * a deleted account.
 */
export function deletePeople(call: Call, emailId: number) {
  const { data } = call
  const email = data.emails.get(emailId)!
  for (const account of accountsOf(data, emailId)) {
    const id = account.id!
    call.setCaller({ accountId: id.value, deviceId: 0, emailId })
    const profile = new P.Account.Profile({
      kind: P.Account.ProfileKind.Personal(),
      name: new P.Common.Name('Deleted Account'),
      state: AccountState.Deleted(),
      visibility: P.Common.Visibility.Private(),
    })
    for (const change of [ProfileChange.Name(profile.name!), ProfileChange.State(profile.state!)])
      sendProfileChange(call, id, change)

    for (const [friendId, { state }] of account.friends ?? []) {
      const isOwnRequest = state?.IsOfKind('Invited') && state.value.IsOfKind('Sender')
      const change = state?.IsOfKind('Active')
        ? FriendChange.Unfriended()
        : isOwnRequest
          ? FriendChange.Cancelled()
          : FriendChange.Rejected()
      friendCalls.AccountChangeFriend(new P.Account.ChangeFriendInput({ friendId, change }), call)
    }
    for (const groupId of account.groups?.keys() ?? []) leave(call, groupId, id)
    const owner = P.Auth.Creator.AccountId(id)
    deleteOwnedEntities(call, owner)
    deletePictures(call, ({ creator }) => isSameOwner(creator, owner))
    for (const [key] of [...data.notifications.range({ start: [id.value], end: [id.value + 1] })])
      data.notifications.remove(key)
    data.users.remove(account.userId!.value)
    data.accounts.put(id.value, new P.Account.Account({ id, profile }))
  }
  for (const device of data.devices.values())
    if (device.emailId?.value === emailId) data.devices.remove(device.id!.value)
  data.addresses.remove(email.emailAddress!.value)
  data.logins.remove(emailId)
  data.emails.remove(emailId)
}

/** Removes an account from a group. If it is the last owner, the member who was added first becomes an owner. */
function leave(call: Call, groupId: P.Id.GroupId, id: P.Id.AccountId) {
  const { groups } = call.data
  const change = (who: P.Id.AccountId, memberChange: P.Group.MemberChange) =>
    memberCalls.GroupChangeMember(
      new P.Group.ChangeMemberInput({ groupId, memberAccountId: who, change: memberChange }),
      call,
    )
  const group = groups.get(groupId.value)!
  if (!hasJoined(group, id.value)) return change(id, MemberChange.Declined())

  const { roleId } = group.members!.get(id)!
  group.members!.delete(id)
  const heir = hasOwner(group) ? undefined : [...group.members!.keys()].find(other => hasJoined(group, other.value))
  if (heir) change(heir, MemberChange.Role(roleId!))
  change(id, MemberChange.Left())
  // If the group was deleted with its last member, also delete its name, which is otherwise kept.
  if (!groups.get(groupId.value)!.members) groups.remove(groupId.value)
}
