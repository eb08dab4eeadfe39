import { NestedMap } from '#client/containers/nestedMap.ts'
import type { AccountProfile } from '#client/model/account/profile.ts'
import type { GroupMember } from '#client/model/group/member.ts'
import type { Members } from '#client/model/group/members.ts'
import { MembershipView } from '#client/stores/group.ts'
import { filterBySearch, filterMap } from '#client/util/lists.ts'

interface MemberEntry {
  member: GroupMember
  profile: AccountProfile
}

/** Groups members by status and role, or by role and status. Roles with the same name are merged. */
export function groupMembers(
  group: Members,
  profileOf: (accountId: number) => AccountProfile | null,
  view: MembershipView,
  query = '',
) {
  const byRole = view === MembershipView.ByRole
  const all = filterMap(group.joinedMembers, member => {
    const profile = profileOf(member.accountId)
    const role = member.roleId === null ? null : group.getRole(member.roleId)
    return !profile || !role ? null : { member, profile, role }
  })
  const found = filterBySearch(all, query, ({ profile, role }) => (byRole ? [profile.name, role.name] : profile.name))
  const grouped = new NestedMap<string, string, MemberEntry[]>()
  for (const { member, profile, role } of found) {
    const status = profile.appearsOnline ? 'Online' : 'Offline'
    const [first, second] = byRole ? [role.name, status] : [status, role.name]
    const entries = grouped.get(first, second) ?? []
    entries.push({ member, profile })
    grouped.set(first, second, entries)
  }
  for (const entries of grouped.toIterableValues()) entries.sort((a, b) => a.profile.name.localeCompare(b.profile.name))
  // In reverse order, so that "Online" comes before "Offline".
  return grouped.sortTopLevel((a, b) => (byRole ? a.localeCompare(b) : b.localeCompare(a)))
}
