import * as P from '#protocol'
import { acquaintances, viewerWith } from './acquaintances.ts'
import type { Call } from '../calls/handler.ts'
import type { Data } from '../data/data.ts'
import { idsOfOwner } from './people.ts'

const { ProfileChange } = P.Account
const NO_STATUS = new P.Common.StatusMessage('')

/**
 * Makes a change between an account and others. If the change affects which status and presence they can see of each
 * other, sends updates to those who are online.
 */
export function changeRelation<R>(call: Call, accountId: number, others: number[], change: () => R): R {
  const present = call.isOnline(accountId) ? others.filter(id => id !== accountId && call.isOnline(id)) : []
  if (!present.length) return change()
  const before = views(call.data, accountId, present)
  const result = change()
  for (const [at, { listener, account, sees, hears }] of views(call.data, accountId, present).entries()) {
    const { status, statusMessage } = account.profile ?? {}
    const changes = []
    if (sees !== before[at]!.sees) {
      if (sees && status) changes.push(ProfileChange.Status(status))
      if (statusMessage) changes.push(ProfileChange.StatusMessage(sees ? statusMessage : NO_STATUS))
    }
    if (hears !== before[at]!.hears) changes.push(ProfileChange.Online(new P.TorvelRuntime.TorvelBool(hears)))
    for (const change of changes) {
      const event = new P.Account.ProfileEvent({
        accountId: account.id,
        change,
        initiator: account.id,
        created: call.now,
      })
      call.tell([listener], P.Aggregate.BootEvent.Profile(event))
    }
  }
  return result
}

/** Returns what an account and each of the others can see of each other. */
function views(data: Data, accountId: number, others: number[]) {
  const account = data.accounts.get(accountId)!
  const known = acquaintances(data, [accountId])
  const own = viewerWith(data, idsOfOwner(data, accountId))
  return data.accounts.getAll(others).flatMap(other => {
    const accounts = idsOfOwner(data, other.id!.value)
    const theirs = viewerWith(data, accounts, () => accounts.some(id => known.get(id)))
    return [
      { listener: other.id!.value, account, sees: theirs.sees(account), hears: theirs.hears(account) },
      { listener: accountId, account: other, sees: own.sees(other), hears: own.hears(other) },
    ]
  })
}
