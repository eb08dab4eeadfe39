import { reactive } from 'vue'
import { waitForSession } from '#client/requests/retry.ts'

/**
 * Remembers the URLs of pictures that failed to load. The placeholder may be missing as well, and the two must not
 * replace each other in a loop. After an outage, the pictures may load again.
 */
export function useFailedPictures() {
  const failedUrls = reactive(new Set<string | null>())
  async function markFailed(url: string | null) {
    failedUrls.add(url)
    await waitForSession()
    failedUrls.delete(url)
  }
  return { failedUrls, markFailed }
}
