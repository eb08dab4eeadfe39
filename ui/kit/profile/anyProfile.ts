import type { AccountProfile } from '#client/model/account/profile.ts'
import type { Experience } from '#client/model/creatables/experience.ts'
import type { GroupProfile } from '#client/model/group/profile.ts'

export type AnyProfile = AccountProfile | GroupProfile
/** Anything with a picture, a cover and a name: an account, a group or an experience. */
export type ShownProfile = AnyProfile | Experience
export type ProfilePictureSize = 'xSmall' | 'small' | 'medium' | 'medLarge' | 'large' | 'xLarge'
