import * as P from '#protocol'
import { broadcastGroupChange, groupAudience } from '../people/audience.ts'
import { deleteOwnedEntities, deletePictures } from '../ownedEntities.ts'
import { latestFirst } from '../boundary.ts'
import { isSameOwner } from '../creatables/owners.ts'
import { withVisibilityUpdates } from '../people/visibilityUpdates.ts'
import { enterGroup, leaveGroup } from '../people/membership.ts'
import { accountIdsOfSameOwner, hasBlocked, isActivated } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import {
  requirePermission,
  requireGrantable,
  groupOfCall,
  hasJoined,
  hasOwner,
  permissionFor,
  permissionsOfRole,
} from '../people/rights.ts'
import type { Call, Handlers } from './handler.ts'

const { GroupChange, MemberChange, MemberEvent, MemberState } = P.Group

/** Changes that only the account itself may make, with the state that each requires. */
const requiredMemberState = {
  Accepted: MemberState.Invited(),
  Declined: MemberState.Invited(),
  Left: MemberState.Active(),
}

export const memberCalls = {
  GroupChangeMember({ groupId, memberAccountId: id, change }, call) {
    const group = groupOfCall(call, groupId)
    if (!id || !change) throw refuse.usage('The member id or the change is missing')
    if (change.IsOfKind('Invited')) return invite(call, group, id, change.value.roleId)
    const member = group.members?.get(id)
    if (!member) throw refuse.withUserMessage('This account is no longer in the group.')

    const { accountId } = call.caller()
    if (change.IsOfKind('Role')) {
      requirePermission(group, accountId, permissionFor.changeMember)
      const roleId = activeRole(group, change.value)
      requireAssignable(call, group, id, roleId)
      member.roleId = roleId
      const isOwner = permissionsOfRole(group, roleId)?.IsOfKind('All')
      return broadcastMemberChange(call, group, id, change, isOwner ? [id.value] : [])
    }
    if (change.IsOfKind('Removed')) requirePermission(group, accountId, permissionFor.removeMember)
    else {
      if (id.value !== accountId) throw refuse.unauthorized('Only the account itself can do this')
      if (member.state !== requiredMemberState[change.is as keyof typeof requiredMemberState])
        throw refuse.withUserMessage('This has already been changed or withdrawn.')
    }
    if (!change.IsOfKind('Accepted')) return remove(call, group, id, change)
    return withVisibilityUpdates(call, accountId, groupAudience(group), () => {
      member.state = MemberState.Active()
      return broadcastMemberChange(call, group, id, change, invitersOf(call, group, accountId))
    })
  },
} satisfies Partial<Handlers>

function invite(call: Call, group: P.Group.Group, id: P.Id.AccountId, roleId?: P.Id.RoleId) {
  const { accountId } = call.caller()
  requirePermission(group, accountId, permissionFor.invite)
  if (group.members?.has(id)) throw refuse.withUserMessage('This account is already a member or invited.')
  const account = call.data.accounts.get(id.value)
  if (!account) throw refuse.notFound('No such account')
  if (!isActivated(call.data, account)) throw refuse.withUserMessage('This account is not active.')
  if (hasBlocked(account, accountId, group.id!.value))
    throw refuse.withUserMessage("This account doesn't accept invitations from you or this group.")

  requireAssignable(call, group, id, roleId)
  const member = new P.Group.Member({
    created: call.now,
    roleId: activeRole(group, roleId),
    state: MemberState.Invited(),
  })
  group.members!.add(id, member)
  enterGroup(call, id.value, group.id!)
  return broadcastMemberChange(call, group, id, MemberChange.Invited(member), [id.value])
}

/**
 * Throws if the caller may not give an account this role. Users can't get more permissions for themselves, not even
 * through another profile of theirs.
 */
function requireAssignable({ caller, data }: Call, group: P.Group.Group, id: P.Id.AccountId, roleId?: P.Id.RoleId) {
  const { accountId } = caller()
  const toSelf = accountIdsOfSameOwner(data, accountId).includes(id.value)
  const before = permissionsOfRole(group, group.members?.get(id)?.roleId)
  requireGrantable(group, accountId, permissionsOfRole(group, roleId), before, toSelf)
}

/** Removes a member or an invited account. If no member is left, also removes the invitations and deletes the group. */
function remove(
  call: Call,
  group: P.Group.Group,
  id: P.Id.AccountId,
  change: P.Group.MemberChange,
): P.Group.GroupEvent {
  const others = [...group.members!.keys()].filter(({ value }) => value !== id.value)
  if (!others.some(({ value }) => hasJoined(group, value)))
    for (const invited of others) remove(call, group, invited, MemberChange.Removed())

  return withVisibilityUpdates(call, id.value, groupAudience(group), () => {
    // Send the event first, so that the removed account gets it too.
    const event = broadcastMemberChange(call, group, id, change)
    group.members!.delete(id)
    if (group.members!.size) save(call, group)
    else deleteGroup(call, group)
    leaveGroup(call, id.value, group.id!)
    return event
  })
}

/** Deletes a group except its name, since old notifications refer to it. */
function deleteGroup(call: Call, { id, profile }: P.Group.Group) {
  const { data } = call
  const groupId = id!.value
  const owner = P.Auth.Creator.GroupId(id!)
  const shown = [profile?.picture?.value, profile?.cover?.value]
  data.groups.put(groupId, new P.Group.Group({ id, profile: new P.Group.Profile({ name: profile?.name }) }))
  for (const [key] of [...data.messages.range({ start: [groupId], end: [groupId + 1] })]) {
    data.messages.remove(key)
    data.messageDeletedBy.remove(key)
  }
  deleteOwnedEntities(call, owner)
  deletePictures(call, ({ creator, uuid }) => isSameOwner(creator, owner) || shown.includes(uuid!.value))
}

function broadcastMemberChange(
  call: Call,
  group: P.Group.Group,
  id: P.Id.AccountId,
  change: P.Group.MemberChange,
  concerned?: number[],
) {
  save(call, group)
  return broadcastGroupChange(call, group, GroupChange.Member(new MemberEvent(id, change)), concerned)
}

function save(call: Call, group: P.Group.Group) {
  if (!hasOwner(group)) throw refuse.withUserMessage('A group needs an owner. Make somebody else an owner first.')
  call.data.groups.put(group.id!.value, group)
}

function activeRole(group: P.Group.Group, id?: P.Id.RoleId) {
  const role = id && group.roles?.get(id)
  if (!role) throw refuse.notFound('No such role')
  if (role.state?.IsOfKind('Inactive')) throw refuse.withUserMessage('This role has been deleted.')
  return id
}

/** Returns the member who invited an account, according to the account's notifications. */
function invitersOf(call: Call, group: P.Group.Group, accountId: number) {
  for (const [, { kind }] of call.data.notifications.range(latestFirst(accountId))) {
    const event = kind?.IsOfKind('GroupEvent') ? kind.value : undefined
    if (event?.groupId?.value !== group.id!.value || !event.changeKind?.IsOfKind('MemberInvited')) continue
    return [event.initiator!.value].filter(id => hasJoined(group, id))
  }
  return []
}
