import { computed, type Ref, watch } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { logError } from '#client/util/errors.ts'

/** Returns the profile of an account, and requests it if it isn't loaded yet. */
export function useProfileById(
  id: Readonly<Ref<number | null>>,
  { onLoadStart, onLoadEnd }: { onLoadStart?(): void; onLoadEnd?(): void } = {},
) {
  const accountStore = useAccountStore()
  const profile = computed(() => (id.value === null ? null : accountStore.getProfile(id.value)))
  watch(
    [id, profile],
    async () => {
      if (id.value === null || profile.value) return
      onLoadStart?.()
      await accountStore.requestProfile(id.value).catch(logError)
      onLoadEnd?.()
    },
    { immediate: true },
  )
  return { accountStore, profile }
}
