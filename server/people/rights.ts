import * as P from '#protocol'
import type { Call } from '../calls/handler.ts'
import { refuse } from '../refusal.ts'

export type Permission = Exclude<keyof typeof P.Permission.GroupPermission.TorvelKind, number>

/**
 * The permission that each change of a group requires. Changes that aren't listed can be made only by the account
 * concerned.
 */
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

/** Returns whether an account may read a group, which members and invited accounts may. */
export const mayRead = (group: P.Group.Group, accountId: number) => !!memberOf(group, accountId)

/** Returns the group of a call. Throws if the caller may not read it. */
export function groupOfCall(call: Call, groupId?: P.Id.GroupId) {
  const { accountId } = call.caller()
  const group = groupId && call.data.groups.get(groupId.value)
  if (!group) throw refuse.notFound('No such group')
  if (!mayRead(group, accountId)) throw refuse.withUserMessage('You are not in this group.')
  return group
}

/** Returns whether an account is a member, and not only invited. */
export const hasJoined = (group: P.Group.Group, accountId: number) =>
  !!memberOf(group, accountId)?.state?.IsOfKind('Active')

/** Returns whether an account has joined the group with a role that grants the permission. */
export function hasPermission(group: P.Group.Group, accountId: number, permission: Permission) {
  return grants(permissionsOf(group, accountId), P.Permission.GroupPermission[permission]())
}

/** Returns an error with a message for users, who see it when their role has just changed. */
export const notAllowed = () => refuse.withUserMessage("Your role in this group doesn't allow this.")

export function requirePermission(group: P.Group.Group, accountId: number, permission: Permission) {
  if (hasPermission(group, accountId, permission)) return
  throw hasJoined(group, accountId)
    ? notAllowed()
    : refuse.withUserMessage('Accept the invitation to this group first.')
}

/** Returns whether a permission only lets members view, post or tag, and so gives them no power over others. */
const isHarmless = ({ is }: P.Permission.GroupPermission) => /View$|^(PostCreate|PostTag|Tag)/.test(is)

/**
 * Throws if an account grants permissions that its own role lacks, except for those that the receiver had `before`. So
 * it can still take permissions away from members who have more. It can grant harmless ones to others, but not with
 * `toSelf`.
 */
export function requireGrantable(
  group: P.Group.Group,
  accountId: number,
  given?: Permissions,
  before?: Permissions,
  toSelf = false,
) {
  const own = permissionsOf(group, accountId)
  const mayGrant = (permission: P.Permission.GroupPermission) =>
    grants(own, permission) || grants(before, permission) || (!toSelf && isHarmless(permission))
  const mayGrantAll = given?.IsOfKind('Random')
    ? [...given.value].every(mayGrant)
    : !given || [own, before].some(held => held?.IsOfKind('All'))
  if (!mayGrantAll) throw refuse.withUserMessage("You can't grant more permissions than your own role has.")
}

type Permissions = P.Permission.GroupPermissions

export const permissionsOfRole = (group: P.Group.Group, roleId?: P.Id.RoleId) =>
  roleId && group.roles?.get(roleId)?.permissions

const permissionsOf = (group: P.Group.Group, accountId: number) =>
  hasJoined(group, accountId) ? permissionsOfRole(group, memberOf(group, accountId)?.roleId) : undefined

const grants = (permissions: Permissions | undefined, permission: P.Permission.GroupPermission) =>
  permissions?.IsOfKind('Random') ? permissions.value.has(permission) : !!permissions?.IsOfKind('All')

/**
 * Returns whether a group has an owner, who has joined with a role that grants everything. Without an owner, nobody
 * could manage the group.
 */
export function hasOwner(group: P.Group.Group) {
  return [...(group.members?.values() ?? [])].some(
    ({ state, roleId }) =>
      state?.IsOfKind('Active') && roleId && group.roles?.get(roleId)?.permissions?.IsOfKind('All'),
  )
}
