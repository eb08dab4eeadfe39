import type { Account } from './account/account.ts'
import type { AccountProfile } from './account/profile.ts'
import type { Group } from './group/group.ts'
import type { AnyId } from '../util/ids.ts'

/** What models ask about others. They never import a store: the stores fill this when they are made. */
interface Lookup {
  account(id: AnyId): Account | null
  profile(id: AnyId): AccountProfile | null
  group(id: AnyId): Group | null
}

export const lookup: Lookup = {
  account: () => null,
  profile: () => null,
  group: () => null,
}

export function provideLookup(found: Partial<Lookup>) {
  Object.assign(lookup, found)
}
