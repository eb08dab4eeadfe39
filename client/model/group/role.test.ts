import { expect, test } from 'vitest'
import * as P from '#protocol'
import { PERMISSION_FLAGS, PERMISSION_KINDS, questionOf } from './permissions.ts'
import { Role } from './role.ts'

const { GroupPermission, GroupPermissions, GroupPermissionSet } = P.Permission
const questions = PERMISSION_FLAGS.map(questionOf)

test('each permission enables exactly one check, and new permissions replace the old ones', () => {
  const role = new Role(new P.Id.RoleId(1), new P.Group.Role())
  const yes = () => questions.filter(question => role[question]())
  expect(yes()).toEqual([])
  role.applyChange(P.Group.RoleChange.Permissions(GroupPermissions.All()))
  expect([yes(), role.numberOfPermissions]).toEqual([questions, new Set(questions).size])

  const answered = PERMISSION_KINDS.map(kind => {
    const one = new GroupPermissionSet([GroupPermission[kind]()])
    role.applyChange(P.Group.RoleChange.Permissions(GroupPermissions.Random(one)))
    expect(role.numberOfPermissions).toBe(1)
    return yes().join()
  })
  expect(new Set(answered).size).toBe(PERMISSION_KINDS.length)
  expect(answered).toEqual(expect.arrayContaining(['canCreateTagLists', 'canRemoveTagsFromPosts', 'canAuditGroup']))
})
