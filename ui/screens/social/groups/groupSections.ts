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
  /** Only set for sections of type 'list'. */
  list?: GroupList
  groups: GroupEntry[]
}

export const sectionKey = ({ type, list }: GroupsPageSection) => (list ? String(list.id) : type)

/**
 * Returns sections for invitations, for the account's lists in their order, and for unlisted groups. Leaves out groups
 * for which `find` returns null.
 */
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

/** Filters the groups of each section. Sections without a match are kept, but hidden by `isSectionShown`. */
export const searchGroups = (sections: GroupsPageSection[], query: string): GroupsPageSection[] =>
  sections.map(section => ({
    ...section,
    groups: filterBySearch(section.groups, query, ({ profile }) => profile.name),
  }))

/**
 * Returns the group IDs of a list after its shown groups were rearranged. Groups that aren't shown keep their places.
 */
export function arrangeGroups(stored: Iterable<number>, shownBefore: Iterable<number>, shownNow: number[]) {
  const shown = new Set(shownBefore)
  const arranged = [...shownNow]
  for (const [index, id] of [...stored].entries())
    if (!shown.has(id) && !arranged.includes(id)) arranged.splice(index, 0, id)
  return arranged
}

/** Whether a group can be dropped into a section. A list can't contain the same group twice. */
export const acceptsGroup = ({ list }: GroupsPageSection, groupId: number) => !list?.groupIds.has(groupId)

/** Whether a section is shown. In editing mode, all sections that accept groups are shown, even empty ones. */
export const isSectionShown = ({ type, groups }: GroupsPageSection, editing: boolean) =>
  type === 'invited' ? groups.length > 0 && !editing : groups.length > 0 || editing
