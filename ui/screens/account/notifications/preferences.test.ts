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

test('offers every kind of change that can notify the user, sorted by label', () => {
  const kindsLike = (type: { TorvelKind: object }, pattern: RegExp) =>
    expect.arrayContaining(Object.keys(type.TorvelKind).filter(kind => pattern.test(kind)))
  // Invitations always notify the user, and attachments never do.
  const accountKinds = kindsLike(
    P.ChangeKind.AccountChangeKind,
    /^(Creatables(Library|Order|Wallet)|Friend(?!Invited)|Groups(Insert|Remove)|Play)/,
  )
  expect(kinds(buildAccountPreferenceSections(null))).toEqual(accountKinds)
  const group = buildGroupPreferenceSections(null)
  const groupKinds = kindsLike(
    P.ChangeKind.GroupChangeKind,
    /^(Chat|Creatables(?!Library|TagList)|Member|Post|Profile(?!State)|Role)(?!.*Attachments)/,
  )
  expect(kinds(group)).toEqual(groupKinds)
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

test('shows active preferences, and hides them and their section when they are switched off', () => {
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
