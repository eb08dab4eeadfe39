import * as P from '#protocol'
import { groupAudience } from './audience.ts'
import type { Call } from './calls/handler.ts'
import type { Data } from './data/data.ts'

/** Who sees the profiles of some accounts: their friends, who asks to be one, and everybody in their groups. */
export function acquaintances(data: Data, accountIds: Iterable<number>) {
  const known = new Set<number>()
  const groupIds = new Set<number>()
  for (const id of accountIds) {
    const account = data.accounts.get(id)
    for (const friend of account?.friends?.keys() ?? []) if (friend.IsOfKind('AccountId')) known.add(friend.value.value)
    for (const groupId of account?.groups?.keys() ?? []) groupIds.add(groupId.value)
  }
  for (const groupId of groupIds) {
    const group = data.groups.get(groupId)
    for (const id of group ? groupAudience(group) : []) known.add(id)
  }
  return known
}

/** Tells accounts that are about to meet who of them is online; from then on they hear of every change. */
export function introduce(call: Call, newcomer: number, others: number[]) {
  const tell = (receivers: number[], id: number) => {
    if (!call.isOnline(id)) return
    const accountId = new P.Id.AccountId(id)
    const change = P.Account.ProfileChange.Online(new P.TorvelRuntime.TorvelBool(true))
    const event = new P.Account.ProfileEvent({ accountId, change, initiator: accountId, created: call.now })
    call.tell(receivers, P.Aggregate.BootEvent.Profile(event))
  }
  const known = acquaintances(call.data, [newcomer])
  const strangers = others.filter(id => !known.has(id))
  tell(strangers, newcomer)
  for (const id of strangers) tell([newcomer], id)
}
