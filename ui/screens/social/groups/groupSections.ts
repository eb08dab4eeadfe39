import type { Account } from '#client/model/account/account.ts'
import type { Group } from '#client/model/group/group.ts'
import type { GroupList } from '#client/model/group/list.ts'
import type { GroupProfile } from '#client/model/group/profile.ts'
import { filterBySearch, filterMap } from '#client/util/lists.ts'

export interface GroupEntry {
  group: Group
  profile: GroupProfile
}
export interface GroupsPageSection {
  type: 'invited' | 'list' | 'unsorted'
  /** Only of a list that the user made. */
  list?: GroupList
  groups: GroupEntry[]
}

export const sectionKey = ({ type, list }: GroupsPageSection) => (list ? String(list.id) : type)

/** The invitations, the account's lists in its order, and the groups that are in none. `find` leaves out what can't be shown. */
export function buildGroupSections(
  { id, groupIds, groupLists }: Pick<Account, 'id' | 'groupIds' | 'groupLists'>,
  find: (groupId: number) => GroupEntry | null,
): GroupsPageSection[] {
  const lists = groupLists.map((list): GroupsPageSection => ({
    type: 'list',
    list,
    groups: filterMap(list.groupIds, find),
  }))
  const listed = new Set(groupLists.flatMap(list => [...list.groupIds]))
  const others = filterMap(groupIds, groupId => (listed.has(groupId) ? null : find(groupId)))
  const isInvited = ({ group }: GroupEntry) => group.members.isInvited(id)
  return [
    { type: 'invited', groups: others.filter(isInvited) },
    ...lists,
    { type: 'unsorted', groups: others.filter(entry => !isInvited(entry)) },
  ]
}

/** Sections without a match stay, and hide themselves. */
export const searchGroups = (sections: GroupsPageSection[], query: string): GroupsPageSection[] =>
  sections.map(section => ({
    ...section,
    groups: filterBySearch(section.groups, query, ({ profile }) => profile.name),
  }))

/** The ids of a list after its shown groups were arranged anew: those that are not shown keep their places. */
export function arrangeGroups(stored: Iterable<number>, shownBefore: Iterable<number>, shownNow: number[]) {
  const shown = new Set(shownBefore)
  const arranged = [...shownNow]
  for (const [index, id] of [...stored].entries())
    if (!shown.has(id) && !arranged.includes(id)) arranged.splice(index, 0, id)
  return arranged
}

/** Whether a group may be dropped into a section from elsewhere: a list holds it once. */
export const takesGroup = ({ list }: GroupsPageSection, groupId: number) => !list?.groupIds.has(groupId)

/** Whether a section is shown. While groups are edited, all that can take a group are there. */
export const isSectionShown = ({ type, groups }: GroupsPageSection, editing: boolean) =>
  type === 'invited' ? groups.length > 0 && !editing : groups.length > 0 || editing
