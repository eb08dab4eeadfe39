import type * as P from '#protocol'

type Take<Id, Change> = (id: Id, change: Change) => void

/** Who keeps a part of what accounts and groups are told. Each store says it where it is defined. */
export const passOn = {
  account: new Set<Take<P.Id.AccountId, P.Account.AccountChange>>(),
  group: new Set<Take<P.Id.GroupId, P.Group.GroupChange>>(),
}
