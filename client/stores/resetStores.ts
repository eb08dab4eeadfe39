import { LAST_ROUTE_KEY } from '../navigation/routes.ts'
import { cancelRetries } from '../requests/retry.ts'
import { pageStorage } from '../util/stored.ts'

type UseStore = () => { $reset(): void }
/** Stores to reset before every session, or only when the user signs out. */
const resets = { newSession: new Set<UseStore>(), signOut: new Set<UseStore>() }

/**
 * Registers a store for a reset. Stores do this where they are defined. State of the page, such as its route, is never
 * reset.
 */
export function registerReset(occasion: keyof typeof resets, useStore: UseStore) {
  resets[occasion].add(useStore)
}

/** Resets the state of the previous session before another one begins. */
export function resetStores() {
  for (const useStore of resets.newSession) useStore().$reset()
  cancelRetries()
}

/** Removes the remaining data of a user who has signed out. */
export function resetAfterSignOut() {
  for (const useStore of resets.signOut) useStore().$reset()
  pageStorage.remove(LAST_ROUTE_KEY)
}
