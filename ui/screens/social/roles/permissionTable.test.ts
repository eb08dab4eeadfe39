import { expect, test } from 'vitest'
import * as P from '#protocol'
import type { PermissionKind } from '#client/model/group/permissions.ts'
import { Role } from '#client/model/group/role.ts'
import {
  buildPermissionSections,
  permissionsOf,
  type PermissionSection,
  searchPermissions,
  setPermissionValue,
} from './permissionTable.ts'

const { GroupPermission, GroupPermissions, GroupPermissionSet } = P.Permission
const ALL = Object.keys(GroupPermission.TorvelKind).filter(name => Number.isNaN(Number(name))) as PermissionKind[]
const roleWith = (permissions: P.Permission.GroupPermissions) =>
  new Role(new P.Id.RoleId(1), new P.Group.Role({ permissions }))
const only = (...kinds: PermissionKind[]) =>
  GroupPermissions.Random(new GroupPermissionSet(kinds.map(kind => GroupPermission[kind]())))
/** Changes a permission of a role, as a switch does, and returns the role's permissions. */
function turn(role: Role, kind: PermissionKind, value: boolean) {
  const sections = buildPermissionSections(role)
  setPermissionValue(sections, kind, value)
  const permissions = permissionsOf(sections, role)
  role.applyChange(P.Group.RoleChange.Permissions(permissions))
  return permissions.IsOfKind('Random') ? [...permissions.value].map(({ is }) => is) : permissions.is
}
const shown = (sections: PermissionSection[]) =>
  sections
    .filter(({ show }) => show)
    .map(({ name, permissions }) => [name, permissions.filter(({ show }) => show).length])

test('removes any single permission from a role that has all of them, and restores it', () => {
  const kinds = buildPermissionSections(null).flatMap(({ permissions }) => permissions.map(({ kind }) => kind))
  expect(new Set(kinds).size).toBe(kinds.length)
  for (const kind of kinds) {
    const role = roleWith(GroupPermissions.All())
    expect(new Set(turn(role, kind, false))).toEqual(new Set(ALL.filter(other => other !== kind)))
    expect(turn(role, kind, true)).toBe('All')
  }
})

test('keeps permissions that are not in the table, and grants only what was switched on', () => {
  const role = roleWith(only('WalletView', 'ReactionCreate', 'Audit'))
  expect(turn(role, 'WalletView', false)).toEqual(['Audit', 'ReactionCreate'])
  expect(turn(role, 'NotebookEdit', true)).toEqual(['Audit', 'ReactionCreate'])
  expect(turn(roleWith(only()), 'KitView', true)).toEqual(['KitView'])
})

test('returns the names and descriptions of permissions', () => {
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
])('shows the permissions that match "%s"', (query, expected) => {
  const sections = buildPermissionSections(null)
  searchPermissions(sections, query)
  expect(shown(sections)).toEqual(expected)
})
