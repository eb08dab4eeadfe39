import * as P from '#protocol'

export enum NotificationLevel {
  App = 0,
  Device = 1,
  None = 2,
}
/** Converts a level of the protocol to the client's enum, which uses the same names but other numbers. */
export const notificationLevel = (level?: P.Account.NotificationLevel) => NotificationLevel[level?.is ?? 'None']

export class NotificationPreference {
  preferredLevel: NotificationLevel
  constructor(record?: P.Account.NotificationPreferences) {
    this.preferredLevel = notificationLevel(record?.level)
  }
  level() {
    return this.preferredLevel
  }
  isAppLevel() {
    return this.preferredLevel === NotificationLevel.App
  }
  isDeviceLevel() {
    return this.preferredLevel === NotificationLevel.Device
  }
  isNone() {
    return this.preferredLevel === NotificationLevel.None
  }
  canShowBadge() {
    return !this.isNone()
  }
}

/** Notification preferences, keyed by the number of the change kind. */
class NotificationPreferenceSet {
  preferences = new Map<number, NotificationPreference>()
  constructor(record: Iterable<readonly [{ kind: number }, P.Account.NotificationPreferences]> = []) {
    for (const [key, preference] of record) this.preferences.set(key.kind, new NotificationPreference(preference))
  }
  get numberOfPreferences() {
    return [...this.preferences.values()].filter(preference => preference.canShowBadge()).length
  }
  getPreferencesForKind(kind: number) {
    return this.preferences.get(kind) ?? new NotificationPreference()
  }
}

export class AccountNotificationPreferenceSet extends NotificationPreferenceSet {
  static getEmptyTorvelPreferences = () => new P.Account.AccountNotificationPreferences()
  static getDefaultTorvelPreferences = () => new P.Account.AccountNotificationPreferences()
  static getDefaultPreferences() {
    return new AccountNotificationPreferenceSet(AccountNotificationPreferenceSet.getDefaultTorvelPreferences())
  }
}

export class GroupNotificationPreferenceSet extends NotificationPreferenceSet {
  static getEmptyTorvelPreferences = () => new P.Account.GroupNotificationPreferences()
  static getDefaultTorvelPreferences() {
    const onDevice = new P.Account.NotificationPreferences({ level: P.Account.NotificationLevel.Device() })
    const { ChatMessageCreate, PostCreate } = P.ChangeKind.GroupChangeKind
    return new P.Account.GroupNotificationPreferences([
      [ChatMessageCreate(), onDevice],
      [PostCreate(), onDevice],
    ])
  }
  static getDefaultPreferences() {
    return new GroupNotificationPreferenceSet(GroupNotificationPreferenceSet.getDefaultTorvelPreferences())
  }
  static getEmptyPreferences() {
    return new GroupNotificationPreferenceSet()
  }
}
