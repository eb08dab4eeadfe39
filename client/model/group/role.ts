import type * as P from '#protocol'
import { applyChangeHandler, type ChangeHandlers, EntityModel, setValue, throwOnChange, update } from '../entity.ts'
import { EntityState } from '../values/state.ts'
import { PERMISSION_FLAGS, permissionCheckName, type PermissionChecks } from './permissions.ts'
import { RolePermissions } from './rolePermissions.ts'

export interface Role extends PermissionChecks<[]> {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the methods come from the table of permissions
export class Role extends EntityModel<P.Id.RoleId> {
  name: string
  description: string
  permissions: RolePermissions
  state: EntityState
  constructor(id: P.Id.RoleId, record: P.Group.Role) {
    super(id)
    this.name = record.name?.value ?? ''
    this.description = record.description?.value ?? ''
    this.permissions = new RolePermissions(record.permissions)
    this.state = new EntityState(record.state)
  }
  get numberOfPermissions() {
    return this.permissions.numberOfPermissions
  }
  applyChange(change: P.Group.RoleChange) {
    applyChangeHandler(this, changeHandlers, change)
  }
}

for (const flag of PERMISSION_FLAGS)
  Role.prototype[permissionCheckName(flag)] = function () {
    return this.permissions[flag]
  }

const changeHandlers: ChangeHandlers<Role, P.Group.RoleChange> = {
  Name: setValue('name'),
  Description: setValue('description'),
  Permissions: update('permissions'),
  State: update('state'),
  Create: throwOnChange('Role/applyChange', 'Create changes should not be applied to an existing role.'),
}
