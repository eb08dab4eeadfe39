import { computed, type Ref, ref, watchEffect } from 'vue'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { buildGroupSections, type GroupsPageSection, searchGroups } from './groupSections.ts'

/** Provides the sections of the groups page. They aren't updated while `paused` is true, as during a save. */
export function useGroupsPage(paused: Readonly<Ref<boolean>>) {
  const [accountStore, groupStore] = [useAccountStore(), useGroupStore()]
  const query = ref('')
  const sections = ref([]) as Ref<GroupsPageSection[]>

  function findActive(groupId: number) {
    const [group, profile] = [groupStore.getGroup(groupId), groupStore.getGroupProfile(groupId)]
    return group && profile?.state.isActive ? { group, profile } : null
  }
  watchEffect(() => {
    if (paused.value) return
    const { activeAccount } = accountStore
    sections.value = activeAccount ? buildGroupSections(activeAccount, findActive) : []
  })

  /** Sections to render. In editing mode, these are all sections, and they accept a new order. */
  const filteredList = computed({
    get: () => (groupStore.editingGroups || !query.value ? sections.value : searchGroups(sections.value, query.value)),
    set(arranged) {
      if (groupStore.editingGroups) sections.value = arranged
    },
  })
  return { sections, query, filteredList }
}
