import { reactive } from 'vue'
import { nextSession } from '#client/requests/lostAnswers.ts'

/**
 * Remembers the addresses of pictures that can't be had. What stands in for one may be missing as well: they must not
 * take turns. After an outage they may be there.
 */
export function useMissingPicture() {
  const missing = reactive(new Set<string | null>())
  async function miss(address: string | null) {
    missing.add(address)
    await nextSession()
    missing.delete(address)
  }
  return { missing, miss }
}
