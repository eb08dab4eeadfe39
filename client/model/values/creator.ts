import type * as P from '#protocol'
import { lookup } from '../lookup.ts'

export class EntityCreator {
  creator: P.Auth.Creator
  constructor(creator: P.Auth.Creator) {
    this.creator = creator
  }
  get torvelId() {
    return this.creator.value
  }
  get id() {
    return this.torvelId.value
  }
  isCreatedByAccount() {
    return this.creator.IsOfKind('AccountId')
  }
  isCreatedByGroup() {
    return this.creator.IsOfKind('GroupId')
  }
  /** Returns the creator's model, or null if it isn't loaded. */
  getCreatingEntity() {
    return this.isCreatedByGroup() ? lookup.group(this.id) : lookup.account(this.id)
  }
  update(creator: P.Auth.Creator) {
    this.creator = creator
  }
}
