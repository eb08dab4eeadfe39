import type { Ref } from 'vue'
import * as P from '#protocol'
import { AccountProfile } from '#client/model/account/profile.ts'
import { BoundaryBuilder } from '#client/requests/boundary.ts'
import { getRequester } from '#client/identity/requester.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { filterBySearch } from '#client/util/lists.ts'
import { useDebouncedQueryLoader } from './useDebouncedQueryLoader.ts'
import { read } from '#client/requests/lostAnswers.ts'

const MOST_RESULTS = 50

async function searchProfiles(text: string) {
  const found = await read(
    P.AccountSearchProfiles,
    new P.Account.SearchProfilesInput({
      boundary: BoundaryBuilder.First(MOST_RESULTS),
      profileSearch: P.Account.ProfileSearch.Name(new P.Common.Name(text)),
      requester: getRequester(),
    }),
  )
  const { getProfile } = useAccountStore()
  // The store's own models are taken where it has them: they follow every change.
  const profiles = Array.from(found, ([id, record]) => getProfile(id) ?? new AccountProfile(id.value, record))
  return filterBySearch(profiles, text, ({ name }) => name).sort((a, b) => a.name.localeCompare(b.name))
}

/** The people whose names contain the text. */
export const useProfileSearch = (query: Readonly<Ref<string>>) => useDebouncedQueryLoader(query, searchProfiles)
