import { ref } from 'vue'
import { nextSession } from '#client/requests/lostAnswers.ts'

/** Remembers the address of a picture that can't be had. After an outage it may be there. */
export function useMissingPicture() {
  const missing = ref<string | null>(null)
  async function miss(address: string | null) {
    missing.value = address
    await nextSession()
    if (missing.value === address) missing.value = null
  }
  return { missing, miss }
}
