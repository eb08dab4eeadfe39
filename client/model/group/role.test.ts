import { expect, test } from 'vitest'
import * as P from '#protocol'
import { PERMISSION_FLAGS, PERMISSION_KINDS, permissionCheckName } from './permissions.ts'
import { Role } from './role.ts'

const { GroupPermission, GroupPermissions, GroupPermissionSet } = P.Permission
const checks = PERMISSION_FLAGS.map(permissionCheckName)

test('each permission enables exactly one check, and new permissions replace the old ones', () => {
  const role = new Role(new P.Id.RoleId(1), new P.Group.Role())
  const passedChecks = () => checks.filter(check => role[check]())
  expect(passedChecks()).toEqual([])
  role.applyChange(P.Group.RoleChange.Permissions(GroupPermissions.All()))
  expect([passedChecks(), role.numberOfPermissions]).toEqual([checks, new Set(checks).size])

  const checksByPermission = PERMISSION_KINDS.map(kind => {
    const one = new GroupPermissionSet([GroupPermission[kind]()])
    role.applyChange(P.Group.RoleChange.Permissions(GroupPermissions.Random(one)))
    expect(role.numberOfPermissions).toBe(1)
    return passedChecks().join()
  })
  expect(new Set(checksByPermission).size).toBe(PERMISSION_KINDS.length)
  expect(checksByPermission).toEqual(
    expect.arrayContaining(['canCreateTagLists', 'canRemoveTagsFromPosts', 'canAuditGroup']),
  )
})
