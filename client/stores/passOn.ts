import type * as P from '#protocol'

type Take<Id, Change> = (id: Id, change: Change) => void

/** Listeners for changes of accounts and groups. Stores add theirs where they are defined. */
export const passOn = {
  account: new Set<Take<P.Id.AccountId, P.Account.AccountChange>>(),
  group: new Set<Take<P.Id.GroupId, P.Group.GroupChange>>(),
}
