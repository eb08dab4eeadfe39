import type * as P from '#protocol'
import { dateOf } from '../../util/dates.ts'
import { type AnyId, idValue } from '../../util/ids.ts'

export enum MemberState {
  Active = 0,
  Invited = 1,
}

export class GroupMember {
  accountId: number
  created: Date | null
  roleId: number | null
  state: MemberState | null
  constructor(accountId: P.Id.AccountId, record: P.Group.Member) {
    this.accountId = accountId.value
    this.created = dateOf(record.created)
    this.roleId = record.roleId?.value ?? null
    this.state = record.state ? MemberState[record.state.is] : null
  }
  get isInvited() {
    return this.state === MemberState.Invited
  }
  updateRole(roleId: AnyId) {
    this.roleId = idValue(roleId)
  }
  updateState(state: P.Group.MemberState) {
    this.state = MemberState[state.is]
  }
}
