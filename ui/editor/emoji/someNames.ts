import { useAccountStore } from '#client/stores/account.ts'
import { filterMap } from '#client/util/lists.ts'

const SHOWN = 3

/** Who has these accounts, in few words. */
export function someNames(accountIds: Iterable<number>) {
  const names = filterMap(accountIds, useAccountStore().getProfile).map(({ name }) => name)
  const more = names.length > SHOWN ? ` and ${names.length - SHOWN} more` : ''
  return names.slice(0, SHOWN).join(', ') + more
}
