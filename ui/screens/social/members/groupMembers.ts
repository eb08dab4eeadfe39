import { NestedMap } from '#client/containers/nestedMap.ts'
import type { AccountProfile } from '#client/model/account/profile.ts'
import type { GroupMember } from '#client/model/group/member.ts'
import type { Members } from '#client/model/group/members.ts'
import { MembershipView } from '#client/stores/group.ts'

export interface MemberEntry {
  member: GroupMember
  profile: AccountProfile
}

const contains = (text: string, query: string) => text.toLowerCase().includes(query)

/** The members by status and role, or by role and status. Roles of the same name are one. */
export function groupMembers(
  group: Members,
  profileOf: (accountId: number) => AccountProfile | null,
  view: MembershipView,
  query = '',
) {
  const text = query.toLowerCase()
  const byRole = view === MembershipView.ByRole
  const grouped = new NestedMap<string, string, MemberEntry[]>()
  for (const member of group.members.values()) {
    const profile = profileOf(member.accountId)
    const role = member.roleId === null ? null : group.getRole(member.roleId)
    if (member.isInvited || !profile || !role) continue
    if (!contains(profile.name, text) && !(byRole && contains(role.name, text))) continue
    const status = profile.isOnline ? 'Online' : 'Offline'
    const [first, second] = byRole ? [role.name, status] : [status, role.name]
    const entries = grouped.get(first, second) ?? []
    entries.push({ member, profile })
    grouped.set(first, second, entries)
  }
  for (const entries of grouped.toIterableValues()) entries.sort((a, b) => a.profile.name.localeCompare(b.profile.name))
  // "Online" comes before "Offline" when the order is turned round
  return grouped.sortTopLevel((a, b) => (byRole ? a.localeCompare(b) : b.localeCompare(a)))
}
