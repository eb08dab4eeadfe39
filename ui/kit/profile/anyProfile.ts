import type { AccountProfile } from '#client/model/account/profile.ts'
import type { Experience } from '#client/model/creatables/experience.ts'
import type { GroupProfile } from '#client/model/group/profile.ts'

export type AnyProfile = AccountProfile | GroupProfile
/** What has a picture, a cover and a name: somebody, a group, or what a product gives. */
export type ShownProfile = AnyProfile | Experience
export type ProfilePictureSize = 'xSmall' | 'small' | 'medium' | 'medLarge' | 'large' | 'xLarge'
