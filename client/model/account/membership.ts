import type * as P from '#protocol'
import { applyArm, type Arms, ignore, plain } from '../entity.ts'
import { GroupNotificationPreferenceSet } from '../preferences.ts'

/** An account's settings for one of its groups. */
export class GroupMembership {
  favorite: boolean
  notificationPreferences: GroupNotificationPreferenceSet
  constructor(record: P.Account.GroupPreferences) {
    this.favorite = record.favorite?.value ?? false
    this.notificationPreferences = new GroupNotificationPreferenceSet(record.notificationPreferences)
  }
  applyChange(change: P.Account.GroupsChange) {
    applyArm(this, arms, change)
  }
}

const arms: Arms<GroupMembership, P.Account.GroupsChange> = {
  Favorite: plain('favorite'),
  NotificationPreferences: (membership, preferences) => {
    membership.notificationPreferences = new GroupNotificationPreferenceSet(preferences)
  },
  Insert: ignore,
  Remove: ignore,
}
