import { ComingSoon } from '#ui/kit/index.ts'
import type { AnyProfile } from '#ui/kit/index.ts'

/** The card's dialog and what it may do with a profile. Both come with the profile page. */
export const ProfilePageDialog = ComingSoon
export const handlerFor = (_profile: AnyProfile) => null
