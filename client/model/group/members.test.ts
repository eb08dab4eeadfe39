import { describe, expect, it } from 'vitest'
import * as P from '#protocol'
import { buildDefaultGroup } from './defaultGroup.ts'
import { Members } from './members.ts'
import { PERMISSION_FLAGS } from './permissions.ts'
import type { Role } from './role.ts'

const { GroupPermissions } = P.Permission
const { MemberChange, MemberState, RoleChange } = P.Group
const roleId = (id: number) => new P.Id.RoleId(id)
const OWNER = 1

/** Creates a group with a poster, an invited reader, a member without a role and one with an unknown role. */
function newGroup() {
  const record = buildDefaultGroup(new P.Id.AccountId(OWNER), 'Pixels', 'All of them', P.Common.Visibility.Public())
  const members = new Members(record)
  const join = (id: number, role: number | null, state = MemberState.Active()) =>
    members.applyMemberChange(
      id,
      MemberChange.Invited(new P.Group.Member({ roleId: role === null ? undefined : roleId(role), state })),
    )
  join(2, 1)
  join(3, 2, MemberState.Invited())
  join(4, null, MemberState.Invited())
  join(5, 9)
  return members
}

describe('the members of a group', () => {
  it('have three roles by default', () => {
    const roles = [...newGroup().roles.values()]
    const mayDoAll = (role: Role) => role.numberOfPermissions === PERMISSION_FLAGS.length
    expect(roles.map(role => [role.id, role.name, mayDoAll(role)])).toEqual([
      [0, 'Owner', true],
      [1, 'Poster', false],
      [2, 'Reader', false],
    ])
  })

  it.each([
    ['canEditRoles', [OWNER]],
    ['canCreateChatMessages', [OWNER, 2]],
    ['canRemoveTagsFromPosts', [OWNER, 2]],
    ['canCreateTagLists', [OWNER]],
    ['canViewExperienceLists', [OWNER]],
    ['canViewAssets', [OWNER, 2, 3]],
  ] as const)('%s', (question, expected) => {
    const members = newGroup()
    expect([1, 2, 3, 4, 5, 6].filter(id => members[question](id))).toEqual(expected)
  })

  it.each([
    ['Accepted', 3, MemberChange.Accepted(), 'active as 2'],
    ['Role', 3, MemberChange.Role(roleId(1)), 'invited as 1'],
    ['Declined', 3, MemberChange.Declined(), 'gone'],
    ['Left', 2, MemberChange.Left(), 'gone'],
    ['Removed', 2, MemberChange.Removed(), 'gone'],
    ['Role of an unknown account', 8, MemberChange.Role(roleId(1)), 'gone'],
  ])('apply the change %s', (_, id, change, expected) => {
    const members = newGroup()
    members.applyMemberChange(id, change)
    const member = members.getMember(id)
    expect(member ? `${member.isInvited ? 'invited' : 'active'} as ${member.roleId}` : 'gone').toBe(expected)
  })

  it('include the invited members with their roles', () => {
    expect(newGroup().invitedMembers).toMatchObject([{ accountId: 3, roleId: 2, profile: null }])
  })
})

describe('the roles of a group', () => {
  it.each([
    [[], 0],
    [[0, 2], 1],
    [[0, 1, 2], 3],
  ])('with the IDs %j give the ID %i to the next role', (ids, next) => {
    const roles = new P.Group.Roles(ids.map(id => [roleId(id), new P.Group.Role()]))
    expect(new Members(new P.Group.Group({ roles })).getNextRoleId().value).toBe(next)
  })

  it('apply changes to existing roles only', () => {
    const members = newGroup()
    members.applyRoleChange(1, RoleChange.State(P.Common.State.Inactive()))
    members.applyRoleChange(2, RoleChange.Create(new P.Group.Role({ permissions: GroupPermissions.All() })))
    expect([...members.activeRoles.keys()]).toEqual([0, 2])
    expect([members.canEditProfile(3), members.canCreatePosts(2)]).toEqual([true, true])
    const rename = RoleChange.Name(new P.Common.Name('Nobody'))
    expect(() => members.applyRoleChange(7, rename)).toThrow('[Members/applyRoleChange]: Role not found.')
  })
})
