import type { AccountProfile } from '#client/model/account/profile.ts'
import type { GroupProfile } from '#client/model/group/profile.ts'

export type AnyProfile = AccountProfile | GroupProfile
export type ProfilePictureSize = 'xSmall' | 'small' | 'medium' | 'medLarge' | 'large' | 'xLarge'
