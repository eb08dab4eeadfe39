import { useAccountStore } from '#client/stores/account.ts'
import { filterMap } from '#client/util/lists.ts'

const SHOWN = 3

/** Returns the names of the first `SHOWN` accounts, and the number of the others. */
export function summarizeNames(accountIds: Iterable<number>) {
  const names = filterMap(accountIds, useAccountStore().getProfile).map(({ name }) => name)
  const more = names.length > SHOWN ? ` and ${names.length - SHOWN} more` : ''
  return names.slice(0, SHOWN).join(', ') + more
}
