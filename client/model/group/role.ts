import type * as P from '#protocol'
import { applyArm, type Arms, EntityModel, plain, refuse, update } from '../entity.ts'
import { EntityState } from '../values/state.ts'
import { PERMISSION_FLAGS, questionOf, type Questions } from './permissions.ts'
import { RolePermissions } from './rolePermissions.ts'

export interface Role extends Questions<[]> {}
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
    applyArm(this, arms, change)
  }
}

for (const flag of PERMISSION_FLAGS)
  Role.prototype[questionOf(flag)] = function () {
    return this.permissions[flag]
  }

const arms: Arms<Role, P.Group.RoleChange> = {
  Name: plain('name'),
  Description: plain('description'),
  Permissions: update('permissions'),
  State: update('state'),
  Create: refuse('Role/applyChange', 'Create changes should not be applied to an existing role.'),
}
