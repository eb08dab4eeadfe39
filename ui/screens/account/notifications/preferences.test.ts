import { expect, test } from 'vitest'
import * as P from '#protocol'
import { GroupNotificationPreferenceSet, NotificationLevel } from '#client/model/preferences.ts'
import {
  buildAccountPreferenceSections,
  buildGroupPreferenceSections,
  filterPreferences,
  type PreferenceSection,
  setPreferenceLevel,
} from './preferences.ts'

const kinds = (sections: PreferenceSection[]) => sections.flatMap(s => s.preferences.map(({ key }) => key))
const shown = (sections: PreferenceSection[]) =>
  sections
    .filter(({ show }) => show)
    .map(({ name, preferences }) => [name, ...preferences.filter(({ show }) => show).map(({ label }) => label)])

test('whatever may be told can be chosen, sorted by what the user reads', () => {
  const named = (catalogue: { TorvelKind: object }, pattern: RegExp) =>
    expect.arrayContaining(Object.keys(catalogue.TorvelKind).filter(kind => pattern.test(kind)))
  // Nobody misses an invitation, and attachments are never told.
  const account = named(
    P.ChangeKind.AccountChangeKind,
    /^(Creatables(Library|Order|Wallet)|Friend(?!Invited)|Groups(Insert|Remove)|Play)/,
  )
  expect(kinds(buildAccountPreferenceSections(null))).toEqual(account)
  const group = buildGroupPreferenceSections(null)
  const done = named(
    P.ChangeKind.GroupChangeKind,
    /^(Chat|Creatables(?!Library|TagList)|Member|Post|Profile(?!State)|Role)(?!.*Attachments)/,
  )
  expect(kinds(group)).toEqual(done)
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
