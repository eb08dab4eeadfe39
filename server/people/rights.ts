import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import { refuse } from '../refusal.ts'

export type Permission = Exclude<keyof typeof P.Permission.GroupPermission.TorvelKind, number>

/** What a change of a group asks of whoever makes it. What isn't here is up to the account concerned alone. */
export const permissionFor = {
  changeProfile: 'ProfileEdit',
  createRole: 'RoleCreate',
  changeRole: 'RoleEdit',
  invite: 'MemberCreate',
  changeMember: 'MemberEdit',
  removeMember: 'MemberRemove',
  write: 'ChatMessageCreate',
  changeMessagesOfOthers: 'ChatMessageEdit',
} satisfies Record<string, Permission>

const memberOf = (group: P.Group.Group, accountId: number) => group.members?.get(new P.Id.AccountId(accountId))

/** Members and invited accounts may read a group. */
export const mayRead = (group: P.Group.Group, accountId: number) => !!memberOf(group, accountId)

/** The group that a call is about, which the caller may read. */
export function groupOfCall(call: Call, groupId?: P.Id.GroupId) {
  const { accountId } = call.caller()
  const group = groupId && call.data.groups.get(groupId.value)
  if (!group) throw refuse.notFound('No such group')
  if (!mayRead(group, accountId)) throw refuse.told('You are not in this group.')
  return group
}

/** Whether an account is a member, and not only invited. */
export const hasJoined = (group: P.Group.Group, accountId: number) =>
  !!memberOf(group, accountId)?.state?.IsOfKind('Active')

/** Whether an account has joined the group with a role that grants the permission. */
export function may(group: P.Group.Group, accountId: number, permission: Permission) {
  return grants(permissionsOf(group, accountId), P.Permission.GroupPermission[permission]())
}

/** A sentence, because it is met by whoever was just given another role. */
export const notAllowed = () => refuse.told("Your role in this group doesn't allow this.")

export function demand(group: P.Group.Group, accountId: number, permission: Permission) {
  if (may(group, accountId, permission)) return
  throw hasJoined(group, accountId) ? notAllowed() : refuse.told('Accept the invitation to this group first.')
}

/** Looking on, posting and tagging give none over others: whoever invites readers and writers may lack them. */
const isPower = ({ is }: P.Permission.GroupPermission) => !/View$|^(Post|Tag)/.test(is)

/**
 * Nobody hands out more power than their own role grants: refuses such permissions, but for those that their receiver
 * had `before`. So the weaker may still take something from the stronger.
 */
export function demandToGrant(group: P.Group.Group, accountId: number, given?: Permissions, before?: Permissions) {
  const own = permissionsOf(group, accountId)
  const mayGrant = given?.IsOfKind('Random')
    ? [...given.value].filter(isPower).every(power => grants(own, power) || grants(before, power))
    : !given || [own, before].some(held => held?.IsOfKind('All'))
  if (!mayGrant) throw refuse.told('Nobody can give others more permissions than their own role has.')
}

type Permissions = P.Permission.GroupPermissions

export const permissionsOfRole = (group: P.Group.Group, roleId?: P.Id.RoleId) =>
  roleId && group.roles?.get(roleId)?.permissions

const permissionsOf = (group: P.Group.Group, accountId: number) =>
  hasJoined(group, accountId) ? permissionsOfRole(group, memberOf(group, accountId)?.roleId) : undefined

const grants = (permissions: Permissions | undefined, permission: P.Permission.GroupPermission) =>
  permissions?.IsOfKind('Random') ? permissions.value.has(permission) : !!permissions?.IsOfKind('All')

/** An owner has joined with a role that grants everything; without one, a group could no longer be managed. */
export function hasOwner(group: P.Group.Group) {
  return [...(group.members?.values() ?? [])].some(
    ({ state, roleId }) =>
      state?.IsOfKind('Active') && roleId && group.roles?.get(roleId)?.permissions?.IsOfKind('All'),
  )
}
