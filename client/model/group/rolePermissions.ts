import type * as P from '#protocol'
import { PERMISSION_FLAGS, PERMISSIONS, type PermissionFlag } from './permissions.ts'

/** The permissions of a role, with a readable and writable property for each flag. */
export interface RolePermissions extends Record<PermissionFlag, boolean> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the flags come from the table
export class RolePermissions {
  granted = new Set<PermissionFlag>()
  constructor(permissions?: P.Permission.GroupPermissions) {
    if (permissions) this.update(permissions)
  }
  get numberOfPermissions() {
    return this.granted.size
  }
  setAll(value: boolean) {
    this.granted = new Set(value ? PERMISSION_FLAGS : [])
  }
  /** Replaces all permissions. */
  update(permissions: P.Permission.GroupPermissions) {
    this.setAll(permissions.IsOfKind('All'))
    if (permissions.IsOfKind('Random')) for (const kind of permissions.value) this.updatePermission(kind)
  }
  updatePermission(kind: P.Permission.GroupPermission) {
    this.granted.add(PERMISSIONS[kind.is].flag)
  }
}

for (const flag of PERMISSION_FLAGS)
  Object.defineProperty(RolePermissions.prototype, flag, {
    get(this: RolePermissions) {
      return this.granted.has(flag)
    },
    set(this: RolePermissions, value: boolean) {
      if (value) this.granted.add(flag)
      else this.granted.delete(flag)
    },
  })
