import { PresenceStatus } from '#client/model/account/profile.ts'
import type { AnyProfile } from './anyProfile.ts'

const NAMES = {
  [PresenceStatus.Busy]: 'busy',
  [PresenceStatus.Offline]: 'offline',
  [PresenceStatus.Online]: 'online',
} as const
/** Returns the presence of an account. Groups have none. */
export const presenceOf = (profile?: AnyProfile | null) =>
  profile && 'status' in profile ? NAMES[profile.status] : undefined
