import type * as P from '#protocol'
import { unbuilt } from '../../unbuilt.ts'
import { type AnyId, idValue } from '../../util/ids.ts'
import type { AccountProfile } from '../account/profile.ts'
import { GroupMember } from './member.ts'
import { PERMISSION_FLAGS, questionOf, type Questions } from './permissions.ts'
import { Role } from './role.ts'

export interface InvitedMember {
  accountId: number
  member: GroupMember
  profile: AccountProfile | null
  roleId: number
}

/** Who is in a group, as what, and what each of them may do. */
export interface Members extends Questions<[accountId: AnyId]> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the questions come from the table of permissions
export class Members {
  members = new Map<number, GroupMember>()
  roles = new Map<number, Role>()
  constructor(record: P.Group.Group) {
    for (const [id, member] of record.members ?? []) this.members.set(id.value, new GroupMember(id, member))
    for (const [id, role] of record.roles ?? []) this.roles.set(id.value, new Role(id, role))
  }
  get activeRoles(): Map<number, Role> {
    return unbuilt()
  }
  get invitedMembers(): InvitedMember[] {
    return unbuilt()
  }
  applyMemberChange(_accountId: AnyId, _change: P.Group.MemberChange): void {
    unbuilt()
  }
  applyRoleChange(_roleId: AnyId, _change: P.Group.RoleChange): void {
    unbuilt()
  }
  getMember(accountId: AnyId) {
    return this.members.get(idValue(accountId)) ?? null
  }
  getRole(roleId: AnyId) {
    return this.roles.get(idValue(roleId)) ?? null
  }
  getMembersWithRole(_roleId: AnyId): GroupMember[] {
    return unbuilt()
  }
  getNextRoleId(): P.Id.RoleId {
    return unbuilt()
  }
  hasMember(accountId: AnyId) {
    return this.members.has(idValue(accountId))
  }
  isInvited(accountId: AnyId) {
    return this.getMember(accountId)?.isInvited ?? false
  }
  queryRole(_accountId: AnyId, _question: (role: Role) => boolean): boolean {
    return unbuilt()
  }
}

for (const question of PERMISSION_FLAGS.map(questionOf))
  Members.prototype[question] = function (accountId) {
    return this.queryRole(accountId, role => role[question]())
  }
