import { reactive } from 'vue'
import { nextSession } from '#client/requests/lostAnswers.ts'

/**
 * Remembers the URLs of pictures that failed to load. The placeholder may be missing as well, and the two must not
 * replace each other in a loop. After an outage, the pictures may load again.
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
