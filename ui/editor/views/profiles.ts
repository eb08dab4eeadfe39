import type { ComputedRef, Ref } from 'vue'
import type { AccountProfile } from '#client/model/account/profile.ts'
import type { useAccountStore } from '#client/stores/account.ts'
import { unbuilt } from '../../unbuilt.ts'

/** The profile of an id, requested when it is not there yet. */
export const useProfileById: (
  id: Readonly<Ref<number | null>>,
  options?: { onLoadStart?(): void; onLoadEnd?(): void },
) => { accountStore: ReturnType<typeof useAccountStore>; profile: ComputedRef<AccountProfile | null> } = unbuilt
