import { expect, test } from 'vitest'
import * as P from '#protocol'
import { Role } from '#client/model/group/role.ts'
import {
  buildPermissionSections,
  permissionsOf,
  type PermissionSection,
  searchPermissions,
  setPermissionValue,
} from './permissionTable.ts'

const { GroupPermission, GroupPermissions, GroupPermissionSet } = P.Permission
const roleWith = (permissions: P.Permission.GroupPermissions) =>
  new Role(new P.Id.RoleId(1), new P.Group.Role({ permissions }))
const kindsOf = (sections: PermissionSection[]) => {
  const permissions = permissionsOf(sections)
  return permissions.IsOfKind('Random') ? [...permissions.value].map(({ is }) => is) : permissions.is
}
const shown = (sections: PermissionSection[]) =>
  sections
    .filter(({ show }) => show)
    .map(({ name, permissions }) => [name, permissions.filter(({ show }) => show).length])

test('every kind stands once in the table, and nothing is granted without a role', () => {
  const sections = buildPermissionSections(null)
  const kinds = sections.flatMap(({ permissions }) => permissions.map(({ kind }) => kind))
  expect([sections.length, kinds.length, new Set(kinds).size]).toEqual([22, 95, 95])
  expect(kindsOf(sections)).toEqual([])
})

test('a role is saved as all, or as what is granted in the order of the table', () => {
  const sections = buildPermissionSections(roleWith(GroupPermissions.All()))
  expect(kindsOf(sections)).toBe('All')
  setPermissionValue(sections, 'ChatMessageEdit', false)
  setPermissionValue(sections, 'ReactionCreate', false)
  expect(kindsOf(sections)).toHaveLength(94)
  const some = GroupPermissions.Random(
    new GroupPermissionSet([GroupPermission.WalletView(), GroupPermission.ReactionCreate(), GroupPermission.Audit()]),
  )
  expect(kindsOf(buildPermissionSections(roleWith(some)))).toEqual(['Audit', 'WalletView'])
})

test('texts', () => {
  const text = (kind: string) => {
    const found = buildPermissionSections(null).flatMap(({ permissions }) => permissions)
    return found.filter(entry => entry.kind === kind).map(({ name, description }) => `${name}: ${description}`)[0]
  }
  expect(text('WalletView')).toBe("View Wallets: Can view this group's wallets.")
  expect(text('Audit')).toBe('Audit Group: Can audit this group.')
  expect(text('MemberRemove')).toBe('Remove Members: Can remove members from this group.')
})

test.each([
  ['chat', [['Chat', 2]]],
  [
    'TAG',
    [
      ['Posts', 2],
      ['Tags', 2],
    ],
  ],
  ['nonsense', []],
])('a search for %s', (query, expected) => {
  const sections = buildPermissionSections(null)
  searchPermissions(sections, query)
  expect(shown(sections)).toEqual(expected)
})
