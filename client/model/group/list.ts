import type * as P from '#protocol'
import { idValues } from '../../util/ids.ts'
import { applyChangeHandler, type ChangeHandlers, EntityModel, setValue, throwOnChange } from '../entity.ts'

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
    applyChangeHandler(this, changeHandlers, change)
  }
}

const changeHandlers: ChangeHandlers<GroupList, P.Account.GroupListChange> = {
  Name: setValue('name'),
  Description: setValue('description'),
  GroupIdList: (list, ids) => {
    list.groupIds = new Set(idValues(ids))
  },
  Create: throwOnChange('GroupList/applyChange', 'Create changes should not be applied to an existing group list.'),
}
