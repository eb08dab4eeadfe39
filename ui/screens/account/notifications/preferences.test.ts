import { expect, test } from 'vitest'
import { GroupNotificationPreferenceSet, NotificationLevel } from '#client/model/preferences.ts'
import {
  buildAccountPreferenceSections,
  buildGroupPreferenceSections,
  filterPreferences,
  type PreferenceSection,
  setPreferenceLevel,
} from './preferences.ts'

const count = (sections: PreferenceSection[]) => [sections.length, sections.flatMap(s => s.preferences).length]
const shown = (sections: PreferenceSection[]) =>
  sections
    .filter(({ show }) => show)
    .map(({ name, preferences }) => [name, ...preferences.filter(({ show }) => show).map(({ label }) => label)])

test('both tables are complete, and sorted by what the user reads', () => {
  expect(count(buildAccountPreferenceSections(null))).toEqual([6, 14])
  const group = buildGroupPreferenceSections(null)
  expect(count(group)).toEqual([19, 76])
  expect(group[2]!.preferences.map(({ label }) => label)).toEqual([
    'Chat Creation',
    'Chat Deleted',
    'Message Count Changed',
    'Message Deleted',
    'Message Edited',
    'Message Reacted To',
    'Message Unreacted To',
    'New Message',
    'Started Typing Chat Message',
    'Stopped Typing Chat Message',
  ])
})

test('what notifies shows, and leaves with its section once it is off', () => {
  const sections = buildGroupPreferenceSections(GroupNotificationPreferenceSet.getDefaultPreferences())
  filterPreferences(sections, '', false)
  expect(shown(sections)).toEqual([
    ['Chat', 'New Message'],
    ['Posts', 'New Post'],
  ])
  setPreferenceLevel(sections, 'PostCreate', NotificationLevel.None)
  filterPreferences(sections, '', false)
  expect(shown(sections)).toEqual([['Chat', 'New Message']])
  filterPreferences(sections, 'EDITED', false)
  expect(shown(sections)).toEqual([
    ['Chat', 'Message Edited'],
    ['Posts', 'Message Edited'],
  ])
})
