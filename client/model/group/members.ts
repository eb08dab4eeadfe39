import * as P from '#protocol'
import { LocatedError } from '../../util/errors.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import type { AccountProfile } from '../account/profile.ts'
import { lookup } from '../lookup.ts'
import { GroupMember } from './member.ts'
import { PERMISSION_FLAGS, permissionCheckName, type PermissionChecks } from './permissions.ts'
import { Role } from './role.ts'

interface InvitedMember {
  accountId: number
  member: GroupMember
  profile: AccountProfile | null
  roleId: number
}

/** The members of a group, with their roles and permissions. */
export interface Members extends PermissionChecks<[accountId: AnyId]> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the methods come from the table of permissions
export class Members {
  members = new Map<number, GroupMember>()
  roles = new Map<number, Role>()
  constructor(record: P.Group.Group) {
    for (const [id, member] of record.members ?? []) this.members.set(id.value, new GroupMember(id, member))
    for (const [id, role] of record.roles ?? []) this.roles.set(id.value, new Role(id, role))
  }
  get activeRoles(): Map<number, Role> {
    return new Map([...this.roles].filter(([, { state }]) => state.isActive))
  }
  /** The members who have accepted their invitation. */
  get joinedMembers(): GroupMember[] {
    return [...this.members.values()].filter(({ isInvited }) => !isInvited)
  }
  get invitedMembers(): InvitedMember[] {
    return [...this.members.values()].flatMap(member => {
      const { accountId, isInvited, roleId } = member
      return isInvited && roleId !== null ? { accountId, member, profile: lookup.profile(accountId), roleId } : []
    })
  }
  applyMemberChange(accountId: AnyId, change: P.Group.MemberChange): void {
    const id = idValue(accountId)
    const leave = () => void this.members.delete(id)
    change.Match({
      Invited: record => void this.members.set(id, new GroupMember(new P.Id.AccountId(id), record)),
      Accepted: () => this.members.get(id)?.updateState(P.Group.MemberState.Active()),
      Role: roleId => this.members.get(id)?.updateRole(roleId),
      Left: leave,
      Removed: leave,
      Declined: leave,
    })
  }
  applyRoleChange(roleId: AnyId, change: P.Group.RoleChange): void {
    const id = idValue(roleId)
    if (change.IsOfKind('Create')) {
      this.roles.set(id, new Role(new P.Id.RoleId(id), change.value))
      return
    }
    const role = this.roles.get(id)
    if (!role) throw new LocatedError('Members/applyRoleChange', 'Role not found.')
    role.applyChange(change)
  }
  getMember(accountId: AnyId) {
    return this.members.get(idValue(accountId)) ?? null
  }
  getRole(roleId: AnyId) {
    return this.roles.get(idValue(roleId)) ?? null
  }
  getMembersWithRole(roleId: AnyId): GroupMember[] {
    return [...this.members.values()].filter(member => member.roleId === idValue(roleId))
  }
  /** Returns the lowest unused ID. */
  getNextRoleId(): P.Id.RoleId {
    let id = 0
    while (this.roles.has(id)) id++
    return new P.Id.RoleId(id)
  }
  hasMember(accountId: AnyId) {
    return this.members.has(idValue(accountId))
  }
  isInvited(accountId: AnyId) {
    return this.getMember(accountId)?.isInvited ?? false
  }
  queryRole(accountId: AnyId, check: (role: Role) => boolean): boolean {
    const roleId = this.getMember(accountId)?.roleId
    const role = roleId == null ? null : this.getRole(roleId)
    return role ? check(role) : false
  }
}

for (const check of PERMISSION_FLAGS.map(permissionCheckName))
  Members.prototype[check] = function (accountId) {
    return this.queryRole(accountId, role => role[check]())
  }
