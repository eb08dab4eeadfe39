import * as P from '#protocol'
import { accountChangeKind, groupChangeKind } from './changeKind.ts'
import type { Call } from './handler.ts'

/** Returns the fields that every event has besides its change: the initiator, the time and a new ID. */
export function stamp(call: Call, initiator = call.caller().accountId) {
  return {
    initiator: new P.Id.AccountId(initiator),
    created: call.now,
    changeId: new P.Id.ChangeId(call.data.nextId('change')),
  }
}

export const accountEvent = (call: Call, accountId: number, change: P.Account.AccountChange, initiator?: number) =>
  new P.Account.AccountEvent({
    accountId: new P.Id.AccountId(accountId),
    change,
    changeKind: accountChangeKind(change),
    ...stamp(call, initiator),
  })

export const groupEvent = (call: Call, groupId: number, change: P.Group.GroupChange) =>
  new P.Group.GroupEvent({
    groupId: new P.Id.GroupId(groupId),
    change,
    changeKind: groupChangeKind(change),
    ...stamp(call),
  })
