import { unbuilt } from '../unbuilt.ts'

/** Empties what belongs to a session, before another one begins. */
export const resetStores: () => void = unbuilt
