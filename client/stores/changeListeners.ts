import type * as P from '#protocol'

type Listener<Id, Change> = (id: Id, change: Change) => void

/** Listeners for changes of accounts and groups. Stores add theirs where they are defined. */
export const changeListeners = {
  account: new Set<Listener<P.Id.AccountId, P.Account.AccountChange>>(),
  group: new Set<Listener<P.Id.GroupId, P.Group.GroupChange>>(),
}
