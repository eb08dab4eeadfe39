import type { Ref } from 'vue'
import * as P from '#protocol'
import { BoundaryBuilder } from '#client/requests/boundary.ts'
import { getRequester } from '#client/identity/requester.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { filterBySearch } from '#client/util/lists.ts'
import { useDebouncedQueryLoader } from './useDebouncedQueryLoader.ts'
import { read } from '#client/requests/retry.ts'

const MAX_RESULTS = 50

async function searchProfiles(text: string) {
  const found = await read(
    P.AccountSearchProfiles,
    new P.Account.SearchProfilesInput({
      boundary: BoundaryBuilder.First(MAX_RESULTS),
      profileSearch: P.Account.ProfileSearch.Name(new P.Common.Name(text)),
      requester: getRequester(),
    }),
  )
  return filterBySearch(useAccountStore().profilesFromSearch(found), text, ({ name }) => name).sort((a, b) =>
    a.name.localeCompare(b.name),
  )
}

/** Searches for people whose names contain the query. */
export const useProfileSearch = (query: Readonly<Ref<string>>) => useDebouncedQueryLoader(query, searchProfiles)
