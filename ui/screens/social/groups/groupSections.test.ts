import { expect, test } from 'vitest'
import {
  acceptsGroup,
  arrangeGroups,
  buildGroupSections,
  type GroupEntry,
  type GroupsPageSection,
  isSectionShown,
  searchGroups,
  sectionKey,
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

test('returns invitations, lists and unlisted groups in this order, without unknown groups', () =>
  expect(names()).toEqual([
    ['invited', 'Cooks'],
    ['7', 'Riders', 'Readers'],
    ['8', 'Riders'],
    ['unsorted', 'Chess'],
  ]))

test('ignores case and keeps empty sections in a search', () =>
  expect(names(searchGroups(build(), 'CH'))).toEqual([['invited'], ['7'], ['8'], ['unsorted', 'Chess']]))

test.each([
  ['two groups swap places around a hidden one', [3, 5, 4], [3, 4], [4, 3], [4, 5, 3]],
  ['a group is removed', [3, 5, 4], [3, 4], [4], [4, 5]],
  ['a group is added', [5, 3], [3], [9, 3], [5, 9, 3]],
])('keeps the places of hidden groups when %s', (_, stored, before, now, expected) =>
  expect(arrangeGroups(stored, before, now)).toEqual(expected),
)

test('accepts a group only once in a list, and always among the unlisted ones', () => {
  const [, first, second, rest] = build()
  expect([first, second, rest].map(section => acceptsGroup(section!, 4))).toEqual([false, true, true])
})

test.each([
  [false, ['invited', '7', '8', 'unsorted'], ['unsorted']],
  [true, ['7', '8', 'unsorted'], ['7', '8', 'unsorted']],
])('with editing set to %s, shows the sections %j, and during a search %j', (editing, all, found) => {
  const shown = (sections: GroupsPageSection[]) =>
    sections.filter(section => isSectionShown(section, editing)).map(sectionKey)
  expect([shown(build()), shown(searchGroups(build(), 'chess'))]).toEqual([all, found])
})
