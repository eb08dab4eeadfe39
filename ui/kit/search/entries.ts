import * as P from '#protocol'
import type { AccountProfile } from '#client/model/account/profile.ts'
import type { Catalog } from '#client/model/creatables/catalog.ts'
import { BoundaryBuilder } from '#client/requests/boundary.ts'
import { getRequester } from '#client/identity/requester.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useCommerceStore } from '#client/stores/commerce.ts'
import { ICON_BOOKS, ICON_USER, ICON_USERS } from '../icons/names.ts'
import { read } from '#client/requests/retry.ts'

export enum EntitySearchType {
  Accounts = 0,
  Catalogs = 1,
  Groups = 2,
}
export type SearchedEntity = AccountProfile | Catalog
export interface EntitySearchEntry {
  icon: string
  key: string
  label: string
  value: SearchedEntity
}

/** Icon and label of each type, in the order of the buttons. */
export const SEARCH_TYPES = [
  { type: EntitySearchType.Accounts, icon: ICON_USER, labelKey: 'terms.profile.plural' },
  { type: EntitySearchType.Catalogs, icon: ICON_BOOKS, labelKey: 'terms.catalog.plural' },
  { type: EntitySearchType.Groups, icon: ICON_USERS, labelKey: 'terms.group.plural' },
] as const

const entry = (icon: string, value: SearchedEntity): EntitySearchEntry => ({
  icon,
  key: String(value.id),
  label: value.name,
  value,
})

async function loadProfiles() {
  const profileSearch = P.Account.ProfileSearch.All()
  const input = { boundary: BoundaryBuilder.All(), profileSearch, requester: getRequester() }
  const found = await read(P.AccountSearchProfiles, new P.Account.SearchProfilesInput(input))
  return useAccountStore()
    .profilesFromSearch(found)
    .map(profile => entry(ICON_USER, profile))
}
async function loadCatalogs() {
  const commerce = useCommerceStore()
  await commerce.initialize()
  return Array.from(commerce.catalogs.values(), catalog => entry(ICON_BOOKS, catalog))
}

/** Loads all entities of a type. Groups can't be listed yet. */
export async function loadEntries(type: EntitySearchType): Promise<EntitySearchEntry[]> {
  if (type === EntitySearchType.Accounts) return loadProfiles()
  return type === EntitySearchType.Catalogs ? loadCatalogs() : []
}
