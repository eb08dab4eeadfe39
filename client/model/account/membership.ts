import type * as P from '#protocol'
import { applyChangeHandler, type ChangeHandlers, ignore, setValue } from '../entity.ts'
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
    applyChangeHandler(this, changeHandlers, change)
  }
}

const changeHandlers: ChangeHandlers<GroupMembership, P.Account.GroupsChange> = {
  Favorite: setValue('favorite'),
  NotificationPreferences: (membership, preferences) => {
    membership.notificationPreferences = new GroupNotificationPreferenceSet(preferences)
  },
  Insert: ignore,
  Remove: ignore,
}
