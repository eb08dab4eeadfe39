import { expect, test } from 'vitest'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { Members } from '#client/model/group/members.ts'
import { MembershipView } from '#client/stores/group.ts'
import { groupMembers } from './groupMembers.ts'

const { Busy, Offline, Online } = P.Account.Status
const PEOPLE = [
  { accountId: 1, name: 'Zoe', status: Online(), roleId: 1 },
  { accountId: 2, name: 'Ann', status: Offline(), roleId: 2 },
  { accountId: 3, name: 'Émile', status: Busy(), roleId: 1 },
  { accountId: 4, name: 'Guest', status: Online(), roleId: 2, isInvited: true },
  { accountId: 5, name: 'Lost', status: Online(), roleId: 9 },
]
/** Profiles that are all online, but one appears offline by choice. */
const profiles = PEOPLE.map(({ accountId, name, status }) => {
  const profile = new AccountProfile(accountId, new P.Account.Profile({ name: new P.Common.Name(name), status }))
  profile.setIsOnline(true)
  return profile
})
const { Group, Member, MemberState, Role } = P.Group
const { AccountId, RoleId } = P.Id
const group = new Members(
  new Group({
    members: new P.Group.Members(
      PEOPLE.map(({ accountId, roleId, isInvited }) => [
        new AccountId(accountId),
        new Member({ roleId: new RoleId(roleId), state: isInvited ? MemberState.Invited() : MemberState.Active() }),
      ]),
    ),
    roles: new P.Group.Roles(
      ['Reader', 'Admin'].map((name, at) => [new RoleId(at + 1), new Role({ name: new P.Common.Name(name) })]),
    ),
  }),
)

const { ByOnlineStatus, ByRole } = MembershipView
test.each([
  [ByOnlineStatus, '', 'Online/Reader: Émile Zoe, Offline/Admin: Ann'],
  [ByRole, '', 'Admin/Offline: Ann, Reader/Online: Émile Zoe'],
  [ByRole, 'READ', 'Reader/Online: Émile Zoe'],
  [ByOnlineStatus, 'read', ''],
  [ByOnlineStatus, 'an', 'Offline/Admin: Ann'],
])('groups and sorts the members in view %i that match "%s"', (view, query, expected) => {
  const grouped = groupMembers(group, id => profiles.find(profile => profile.id === id) ?? null, view, query)
  const texts = [...grouped].flatMap(([first, inner]) =>
    Array.from(inner, ([second, entries]) => `${first}/${second}: ${entries.map(e => e.profile.name).join(' ')}`),
  )
  expect(texts.join(', ')).toBe(expected)
})
