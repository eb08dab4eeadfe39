import type * as P from '#protocol'
import { idValues } from '../../util/ids.ts'
import { applyArm, type Arms, EntityModel, plain, refuse } from '../entity.ts'

/** A named list of groups that an account keeps. */
export class GroupList extends EntityModel<P.Id.GroupListId> {
  groupIds: Set<number>
  name: string
  description: string
  constructor(id: P.Id.GroupListId, record: P.Account.GroupList) {
    super(id)
    this.groupIds = new Set(idValues(record.groupIdList))
    this.name = record.name?.value ?? ''
    this.description = record.description?.value ?? ''
  }
  applyChange(change: P.Account.GroupListChange) {
    applyArm(this, arms, change)
  }
}

const arms: Arms<GroupList, P.Account.GroupListChange> = {
  Name: plain('name'),
  Description: plain('description'),
  GroupIdList: (list, ids) => {
    list.groupIds = new Set(idValues(ids))
  },
  Create: refuse('GroupList/applyChange', 'Create changes should not be applied to an existing group list.'),
}
