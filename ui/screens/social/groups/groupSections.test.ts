import { expect, test } from 'vitest'
import {
  arrangeGroups,
  buildGroupSections,
  type GroupEntry,
  type GroupsPageSection,
  isSectionShown,
  searchGroups,
  sectionKey,
  takesGroup,
} from './groupSections.ts'

const ME = 1
const entry = (id: number, name: string, invited = false) =>
  ({ group: { id, members: { isInvited: () => invited } }, profile: { name } }) as unknown as GroupEntry
const GROUPS = [entry(1, 'Chess'), entry(2, 'Cooks', true), entry(3, 'Riders'), entry(4, 'Readers', true)]
const list = (id: number, ...groupIds: number[]) => ({ id, groupIds: new Set(groupIds) }) as never

const build = () =>
  buildGroupSections(
    { id: ME, groupIds: new Set([1, 2, 3, 4, 5]), groupLists: [list(7, 3, 5, 4), list(8, 3)] },
    id => GROUPS.find(({ group }) => group.id === id) ?? null,
  )
const names = (sections = build()) =>
  sections.map(section => [sectionKey(section), ...section.groups.map(({ profile }) => profile.name)])

test('invitations come first, then the lists, then the rest; unknown groups are left out', () =>
  expect(names()).toEqual([
    ['invited', 'Cooks'],
    ['7', 'Riders', 'Readers'],
    ['8', 'Riders'],
    ['unsorted', 'Chess'],
  ]))

test('a search ignores case and keeps empty sections', () =>
  expect(names(searchGroups(build(), 'CH'))).toEqual([['invited'], ['7'], ['8'], ['unsorted', 'Chess']]))

test.each([
  ['two change places around one that is hidden', [3, 5, 4], [3, 4], [4, 3], [4, 5, 3]],
  ['one leaves', [3, 5, 4], [3, 4], [4], [4, 5]],
  ['one arrives', [5, 3], [3], [9, 3], [5, 9, 3]],
])('%s', (_, stored, before, now, expected) => expect(arrangeGroups(stored, before, now)).toEqual(expected))

test('a list takes a group once, and the rest takes any', () => {
  const [, first, second, rest] = build()
  expect([first, second, rest].map(section => takesGroup(section!, 4))).toEqual([false, true, true])
})

test.each([
  [false, ['invited', '7', '8', 'unsorted'], ['unsorted']],
  [true, ['7', '8', 'unsorted'], ['7', '8', 'unsorted']],
])('while editing is %s, these sections show: %j; with a search: %j', (editing, all, found) => {
  const shown = (sections: GroupsPageSection[]) =>
    sections.filter(section => isSectionShown(section, editing)).map(sectionKey)
  expect([shown(build()), shown(searchGroups(build(), 'chess'))]).toEqual([all, found])
})
