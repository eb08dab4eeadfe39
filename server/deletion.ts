import * as P from '#protocol'
import { tellProfile } from './calls/accounts.ts'
import { friendCalls } from './calls/friends.ts'
import type { Call } from './calls/handler.ts'
import { memberCalls } from './calls/members.ts'
import { isPublic } from './creatables/find.ts'
import { type Kind, kinds, tableOf } from './creatables/kinds.ts'
import { isSameOwner } from './creatables/owners.ts'
import { accountsOf } from './people.ts'
import { hasJoined, hasOwner } from './rights.ts'

const { AccountState, FriendChange, ProfileChange } = P.Account
const { MemberChange } = P.Group

/**
 * Removes all accounts of an e-mail record, and the record. What they wrote or sold to others stays there, under the
 * name of a deleted account.
 */
export function deletePeople(call: Call, emailId: number) {
  const { data } = call
  const email = data.emails.get(emailId)!
  for (const account of accountsOf(data, emailId)) {
    const id = account.id!
    call.signIn({ accountId: id.value, deviceId: 0, emailId })
    const profile = new P.Account.Profile({
      kind: P.Account.ProfileKind.Personal(),
      name: new P.Common.Name('Deleted Account'),
      state: AccountState.Deleted(),
      visibility: P.Common.Visibility.Private(),
    })
    for (const change of [ProfileChange.Name(profile.name!), ProfileChange.State(profile.state!)])
      tellProfile(call, id, change)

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
    deleteBelongings(call, id)
    deletePictures(call, id)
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

/** The last owner of a group leaves it to whoever has been in it longest; with nobody left, it goes as well. */
function leave(call: Call, groupId: P.Id.GroupId, id: P.Id.AccountId) {
  const change = (who: P.Id.AccountId, memberChange: P.Group.MemberChange) =>
    memberCalls.GroupChangeMember(
      new P.Group.ChangeMemberInput({ groupId, memberAccountId: who, change: memberChange }),
      call,
    )
  const group = call.data.groups.get(groupId.value)!
  if (!hasJoined(group, id.value)) return change(id, MemberChange.Declined())

  const { roleId } = group.members!.get(id)!
  group.members!.delete(id)
  if (!hasOwner(group)) {
    const others = [...group.members!.keys()]
    const heir = others.find(other => hasJoined(group, other.value))
    if (!heir) {
      for (const invited of others) change(invited, MemberChange.Removed())
      return deleteGroup(call, groupId.value)
    }
    change(heir, MemberChange.Role(roleId!))
  }
  return change(id, MemberChange.Left())
}

function deleteGroup({ data }: Call, groupId: number) {
  for (const [key] of [...data.messages.range({ start: [groupId], end: [groupId + 1] })]) {
    data.messages.remove(key)
    data.removers.remove(key)
  }
  data.groups.remove(groupId)
}

/** Pictures go wherever they were shown, but for those of groups, emojis and creations that stay. */
function deletePictures({ data }: Call, id: P.Id.AccountId) {
  const owner = P.Auth.Creator.AccountId(id)
  const shown = [...data.groups.values().map(({ profile }) => profile), ...data.creations.values()]
  const emojis = data.emojis.values().map(({ kind }) => kind?.value.value)
  const kept = new Set([...shown.flatMap(thing => [thing?.picture?.value, thing?.cover?.value]), ...emojis])
  for (const { id: assetId, creator, uuid } of data.assets.values()) {
    if (!isSameOwner(creator, owner) || kept.has(uuid!.value)) continue
    data.assets.remove(assetId!.value)
    data.pictures.remove(uuid!.value)
  }
}

/** What is for sale stays: others may own it. */
function deleteBelongings(call: Call, id: P.Id.AccountId) {
  const owner = P.Auth.Creator.AccountId(id)
  const forSale = new Set(call.data.products.values().map(({ kind }) => kind?.value.value))
  for (const kind of Object.keys(kinds) as Kind[])
    if (kind !== 'Asset')
      for (const [key, entity] of [...tableOf(call, kind).range()])
        if (isSameOwner(entity.creator, owner) && !isPublic(entity) && !(kind === 'Creation' && forSale.has(key)))
          tableOf(call, kind).remove(key)
}
