import { GroupProfile } from '#client/model/group/profile.ts'
import { isInstanceOf } from '#client/util/classes.ts'
import type { AnyProfile } from '#ui/kit/profile/anyProfile.ts'
import { AccountProfileHandler } from './profile/accountProfileHandler.ts'
import { GroupProfileHandler } from './profile/groupProfileHandler.ts'

/** The card's dialog and what it may do with a profile. Both are fetched when the first card opens. */
export { default as ProfilePageDialog } from './profile/ProfilePageDialog.vue'
export const handlerFor = (profile: AnyProfile) =>
  isInstanceOf(profile, GroupProfile) ? new GroupProfileHandler(profile) : new AccountProfileHandler(profile)
