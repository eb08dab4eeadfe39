import { LAST_ROUTE_KEY } from '../navigation/routes.ts'
import { forgetAnswers } from '../requests/lostAnswers.ts'
import { pageStorage } from '../util/stored.ts'

type UseStore = () => { $reset(): void }
/** When a store forgets what it holds: before every session, or only when the user leaves. */
const resets = { newSession: new Set<UseStore>(), leaving: new Set<UseStore>() }

/** Each store says it where it is defined. What belongs to the page, such as its route, is never reset. */
export function resetAt(occasion: keyof typeof resets, useStore: UseStore) {
  resets[occasion].add(useStore)
}

/** Empties what belongs to a session, before another one begins. */
export function resetStores() {
  for (const useStore of resets.newSession) useStore().$reset()
  forgetAnswers()
}

/** Leaves the next user of the page nothing of the one who signed out. */
export function clearTraces() {
  for (const useStore of resets.leaving) useStore().$reset()
  pageStorage.remove(LAST_ROUTE_KEY)
}
