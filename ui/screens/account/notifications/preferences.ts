import * as P from '#protocol'
import { isGroup, type Owner } from '#client/model/owner.ts'
import { NotificationLevel, type NotificationPreference } from '#client/model/preferences.ts'
import { t } from '#ui/kit/i18n/i18n.ts'
import {
  ACCOUNT_PREFERENCES,
  type AccountKind,
  GROUP_PREFERENCES,
  type GroupKind,
  type PreferenceTable,
} from './preferenceTables.ts'

export interface EditablePreference {
  /** Name of the kind of change. */
  key: string
  label: string
  level: NotificationLevel
  show: boolean
}
export interface PreferenceSection {
  name: string
  preferences: EditablePreference[]
  show: boolean
}
/** Stored preferences of an account or of one of its groups; null if there are none. */
type PreferenceSet = { getPreferencesForKind(kind: number): NotificationPreference } | null

const { AccountChangeKind, GroupChangeKind } = P.ChangeKind
const build = <Kind extends string>(table: PreferenceTable<Kind>, levelOf: (kind: Kind) => NotificationLevel) =>
  table.map(([term, labels]): PreferenceSection => {
    const preferences = (Object.entries(labels) as [Kind, string][])
      .map(([key, label]) => ({ key, label, level: levelOf(key), show: true }))
      .sort((a, b) => a.label.localeCompare(b.label))
    return { name: t(`terms.${term}`), preferences, show: true }
  })
const levelIn = (set: PreferenceSet, kind: number) => set?.getPreferencesForKind(kind).level() ?? NotificationLevel.None

export const buildAccountPreferenceSections = (set: PreferenceSet) =>
  build<AccountKind>(ACCOUNT_PREFERENCES, kind => levelIn(set, AccountChangeKind.TorvelKind[kind]))
export const buildGroupPreferenceSections = (set: PreferenceSet) =>
  build<GroupKind>(GROUP_PREFERENCES, kind => levelIn(set, GroupChangeKind.TorvelKind[kind]))

export function setPreferenceLevel(sections: PreferenceSection[], key: string, level: NotificationLevel) {
  const found = sections.flatMap(({ preferences }) => preferences).find(preference => preference.key === key)
  if (found) found.level = level
}

/**
 * Shows the preferences that match a query. Without a query, shows the active ones, or all of them if `viewAll` is
 * true.
 */
export function filterPreferences(sections: PreferenceSection[], query: string, viewAll: boolean) {
  const text = query.toLowerCase()
  for (const section of sections) {
    for (const preference of section.preferences)
      preference.show = text
        ? preference.label.toLowerCase().includes(text)
        : viewAll || preference.level !== NotificationLevel.None
    section.show = section.preferences.some(({ show }) => show)
  }
}

const RECORDS = {
  [NotificationLevel.App]: P.Account.NotificationLevel.App,
  [NotificationLevel.Device]: P.Account.NotificationLevel.Device,
}

/** Returns all active preferences, which together replace the stored ones. */
export function toNotificationPreferences(entity: Owner, sections: PreferenceSection[]) {
  const active = sections
    .flatMap(({ preferences }) => preferences)
    .flatMap(({ key, level }) =>
      level === NotificationLevel.None
        ? []
        : [{ key, record: new P.Account.NotificationPreferences({ level: RECORDS[level]() }) }],
    )
  return isGroup(entity)
    ? new P.Account.GroupNotificationPreferences(
        active.map(({ key, record }) => [GroupChangeKind[key as GroupKind](), record]),
      )
    : new P.Account.AccountNotificationPreferences(
        active.map(({ key, record }) => [AccountChangeKind[key as AccountKind](), record]),
      )
}

/** Returns a change that replaces the stored preferences with the active ones. */
export function preferencesChange(entity: Owner, sections: PreferenceSection[]) {
  const { AccountChange, AccountNotificationPreferences, GroupsChange, GroupsEvent } = P.Account
  const preferences = toNotificationPreferences(entity, sections)
  if (preferences instanceof AccountNotificationPreferences) return AccountChange.NotificationPreferences(preferences)
  const change = GroupsChange.NotificationPreferences(preferences)
  return AccountChange.Groups(new GroupsEvent(new P.Id.GroupId(entity.id), change))
}
