import type { Account } from './account/account.ts'
import type { AccountProfile } from './account/profile.ts'
import type { Group } from './group/group.ts'
import type { AnyId } from '../util/ids.ts'

/** Lets models find other models without importing a store. The stores provide the functions when they are created. */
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
