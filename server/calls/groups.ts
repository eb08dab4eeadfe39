import * as P from '#protocol'
import { broadcastGroupChange } from '../people/audience.ts'
import { listedIds } from '../boundary.ts'
import { isSameOwner } from '../creatables/owners.ts'
import { enterGroup } from '../people/membership.ts'
import { accountIdsOfSameOwner } from '../people/people.ts'
import { refuse } from '../refusal.ts'
import { requirePermission, requireGrantable, groupOfCall, hasOwner, mayRead, permissionFor } from '../people/rights.ts'
import { checkName, checkTexts } from '../texts.ts'
import { groupEvent } from './events.ts'
import type { Call, Handlers } from './handler.ts'
import { setField } from './setField.ts'

const { GroupChange, MemberState, RoleChange, RoleEvent } = P.Group
const OWNER = new P.Id.RoleId(0)

export const groupCalls = {
  GroupChangeGroup({ groupId, change }, call) {
    if (!change) throw refuse.usage('The change is missing')
    checkTexts(change)
    if (change.IsOfKind('Create')) return createGroup(call, change.value)
    const group = groupOfCall(call, groupId)
    const applied = applyChange(call, group, change)
    const isChanged = call.data.groups.update(group.id!.value, group)
    return isChanged ? broadcastGroupChange(call, group, applied) : groupEvent(call, group.id!.value, applied)
  },

  GroupGetGroups({ entityIds }, call) {
    const { accountId } = call.caller()
    const groups = call.data.groups.getAll([...entityIds].map(id => id.value))
    return new P.Group.Groups(groups.filter(group => mayRead(group, accountId)))
  },

  GroupGetProfiles(boundary, call) {
    const profiles = new P.Group.Profiles()
    for (const id of listedIds(boundary)) {
      const profile = call.data.groups.get(id)?.profile
      if (profile) profiles.add(new P.Id.GroupId(id), profile)
    }
    return profiles
  },
} satisfies Partial<Handlers>

/** Creates a group with the profile and roles from the request. Its creator is the only member. */
function createGroup(call: Call, { profile, roles = new P.Group.Roles() }: P.Group.Group) {
  checkName(profile?.name)
  const { accountId } = call.caller()
  const group = new P.Group.Group({
    id: new P.Id.GroupId(call.data.nextId('group')),
    created: call.now,
    profile,
    chat: new P.Chat.ChatMeta({ chatId: new P.Id.ChatId(call.data.nextId('chat')) }),
    roles: new P.Group.Roles([...roles].map(([id, role]) => [id, newRole(id, role)])),
    members: new P.Group.Members([
      [
        new P.Id.AccountId(accountId),
        new P.Group.Member({ created: call.now, roleId: OWNER, state: MemberState.Active() }),
      ],
    ]),
  })
  if (!hasOwner(group)) throw refuse.usage('Role 0 of a new group must grant all permissions')
  checkPicture(call, group, profile?.picture)
  checkPicture(call, group, profile?.cover)
  call.data.groups.put(group.id!.value, group)
  enterGroup(call, accountId, group.id!)
  return broadcastGroupChange(call, group, GroupChange.Create(group))
}

/** Applies a change to the group and returns the change to send to its members. */
function applyChange(call: Call, group: P.Group.Group, change: P.Group.GroupChange) {
  if (change.IsOfKind('Role')) return GroupChange.Role(applyRole(call, group, change.value))
  if (!change.IsOfKind('Profile')) throw refuse.usage('Only the server can make this change')
  requirePermission(group, call.caller().accountId, permissionFor.changeProfile)
  applyProfile(call, group, change.value)
  return change
}

function applyProfile(call: Call, group: P.Group.Group, change: P.Group.ProfileChange) {
  if (change.IsOfKind('Name')) checkName(change.value)
  if (change.IsOfKind('Picture') || change.IsOfKind('Cover')) checkPicture(call, group, change.value)
  setField((group.profile ??= new P.Group.Profile()), change)
}

/** Rejects pictures of other accounts, since a group's pictures are deleted with the group. */
function checkPicture({ caller, data }: Call, { id }: P.Group.Group, picture?: P.Common.Uuid) {
  if (!picture) return
  const owners = [P.Auth.Creator.GroupId(id!), P.Auth.Creator.AccountId(new P.Id.AccountId(caller().accountId))]
  const asset = data.assets.values().find(({ uuid }) => uuid!.value === picture.value)
  if (asset && !owners.some(owner => isSameOwner(asset.creator, owner)))
    throw refuse.unauthorized('This picture is not yours')
}

function applyRole(call: Call, group: P.Group.Group, event: P.Group.RoleEvent) {
  const { roleId, change } = event
  const { accountId } = call.caller()
  if (change.IsOfKind('Create')) {
    requirePermission(group, accountId, permissionFor.createRole)
    requireGrantable(group, accountId, change.value.permissions)
    return createRole(group, change.value)
  }
  requirePermission(group, accountId, permissionFor.changeRole)
  const role = group.roles?.get(roleId)
  if (!role) throw refuse.notFound('No such role')
  if (role.state?.IsOfKind('Inactive') && !change.IsOfKind('State'))
    throw refuse.withUserMessage('This role has been deleted.')
  if (change.IsOfKind('Name')) checkName(change.value)
  if (change.IsOfKind('State') && change.value.IsOfKind('Inactive') && isHeld(group, roleId))
    throw refuse.withUserMessage('This role still has members. Give them another role first.')
  if (change.IsOfKind('Permissions'))
    requireGrantable(group, accountId, change.value, role.permissions, isOwnRole(call, group, roleId))
  setField(role, change)
  if (!hasOwner(group)) throw refuse.withUserMessage('A group needs an owner with all permissions.')
  return event
}

function createRole(group: P.Group.Group, sent: P.Group.Role) {
  checkName(sent.name)
  const roles = (group.roles ??= new P.Group.Roles())
  const taken = new Set([...roles.keys()].map(key => key.value))
  // Take the lowest free ID, since the highest possible one may be in use.
  let free = 1
  while (taken.has(free)) free++
  const id = new P.Id.RoleId(free)
  const role = newRole(id, sent)
  roles.add(id, role)
  return new RoleEvent(id, RoleChange.Create(role))
}

const newRole = (id: P.Id.RoleId, { name, description, permissions }: P.Group.Role) =>
  new P.Group.Role({ id, name, description, permissions, state: P.Common.State.Active() })

const isHeld = (group: P.Group.Group, roleId: P.Id.RoleId) =>
  [...(group.members?.values() ?? [])].some(member => member.roleId?.value === roleId.value)

/** Returns whether the caller has a role, or another profile of theirs. */
const isOwnRole = ({ caller, data }: Call, { members }: P.Group.Group, roleId: P.Id.RoleId) =>
  accountIdsOfSameOwner(data, caller().accountId).some(
    id => members?.get(new P.Id.AccountId(id))?.roleId?.value === roleId.value,
  )
