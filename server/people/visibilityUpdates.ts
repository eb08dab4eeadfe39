import * as P from '#protocol'
import { appearsOffline, relatedAccounts, visibilityFor } from './visibility.ts'
import type { Call } from '../calls/handler.ts'
import type { Data } from '../data/data.ts'
import { accountIdsOfSameOwner } from './people.ts'

const { ProfileChange } = P.Account
const NO_STATUS = new P.Common.StatusMessage('')

/**
 * Makes a change between an account and others. If the change affects which status and presence they can see of each
 * other, sends updates to those who are online.
 */
export function withVisibilityUpdates<R>(call: Call, accountId: number, others: number[], change: () => R): R {
  const present = call.isOnline(accountId) ? others.filter(id => id !== accountId && call.isOnline(id)) : []
  if (!present.length) return change()
  const before = visibilityBetween(call.data, accountId, present)
  const result = change()
  const after = visibilityBetween(call.data, accountId, present)
  for (const [at, { viewer, account, canSeeStatus, canSeePresence }] of after.entries()) {
    const { lastSeen, status, statusMessage } = account.profile ?? {}
    const changes = []
    // Only accounts that are online get here, so an update would give away one that appears offline.
    if (canSeeStatus !== before[at]!.canSeeStatus && !appearsOffline(account)) {
      if (canSeeStatus && status) changes.push(ProfileChange.Status(status))
      if (statusMessage) changes.push(ProfileChange.StatusMessage(canSeeStatus ? statusMessage : NO_STATUS))
    }
    if (canSeePresence !== before[at]!.canSeePresence) {
      // An account that hides must look like one that disconnects.
      if (!canSeePresence && canSeeStatus && lastSeen) changes.push(ProfileChange.LastSeen(lastSeen))
      changes.push(ProfileChange.Online(new P.TorvelRuntime.TorvelBool(canSeePresence)))
    }
    for (const change of changes) {
      const event = new P.Account.ProfileEvent({
        accountId: account.id,
        change,
        initiator: account.id,
        created: call.now,
      })
      call.sendEvent([viewer], P.Aggregate.BootEvent.Profile(event))
    }
  }
  return result
}

/** Returns what an account and each of the others can see of each other. */
function visibilityBetween(data: Data, accountId: number, others: number[]) {
  const account = data.accounts.get(accountId)!
  const related = relatedAccounts(data, [accountId])
  const own = visibilityFor(data, accountIdsOfSameOwner(data, accountId))
  return data.accounts.getAll(others).flatMap(other => {
    const accounts = accountIdsOfSameOwner(data, other.id!.value)
    const theirs = visibilityFor(data, accounts, () => accounts.some(id => related.get(id)))
    return [
      {
        viewer: other.id!.value,
        account,
        canSeeStatus: theirs.canSeeStatus(account),
        canSeePresence: theirs.canSeePresence(account),
      },
      {
        viewer: accountId,
        account: other,
        canSeeStatus: own.canSeeStatus(other),
        canSeePresence: own.canSeePresence(other),
      },
    ]
  })
}
