import { defineStore } from 'pinia'
import { computed, reactive, ref } from 'vue'
import type * as P from '#protocol'
import { provideLookup } from '../lookup.ts'
import type { Group } from '../model/group/group.ts'
import type { GroupProfile } from '../model/group/profile.ts'
import { unbuilt } from '../unbuilt.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { pick } from '../util/lists.ts'
import { useAccountStore } from './account.ts'
import { groupChatStorePart } from './group/chat.ts'
import type { PictureUploads } from './pictureUploads.ts'

/** How the members of a group are sorted. */
export enum MembershipView {
  ByOnlineStatus = 0,
  ByRole = 1,
}

export const useGroupStore = defineStore('group', () => {
  const groups = reactive(new Map<number, Group>()) as Map<number, Group>
  const groupProfiles = reactive(new Map<number, GroupProfile>()) as Map<number, GroupProfile>
  const chat = groupChatStorePart()

  // what the list of groups and the lists of members share
  const draggedGroup = ref<number | null>(null)
  const editingGroups = ref(false)
  const groupMembershipView = ref(MembershipView.ByOnlineStatus)

  const getGroup = (id: AnyId): Group | null => groups.get(idValue(id)) ?? null
  const getGroupProfile = (id: AnyId): GroupProfile | null => groupProfiles.get(idValue(id)) ?? null
  const myGroups = computed(() => pick(groups, useAccountStore().activeAccount?.groupIds ?? []))
  provideLookup({ group: getGroup })

  const setGroup: (record: P.Group.Group) => Group = unbuilt
  const applyGroupChange: (event: P.Group.GroupEvent) => void = unbuilt

  const createGroup: (
    name: string,
    visibility: P.Common.Visibility,
    description: string,
    options?: { onCreate?(groupId: number): void | Promise<void> },
  ) => Promise<number> = unbuilt
  const updateGroup: (groupId: AnyId, change: P.Group.GroupChange) => Promise<P.Group.GroupChange> = unbuilt
  const updateMember: (accountId: AnyId, groupId: AnyId, change: P.Group.MemberChange) => Promise<void> = unbuilt
  const createRole: (groupId: AnyId, name: string, description?: string | null) => Promise<number> = unbuilt
  const changeRole: (
    groupId: AnyId,
    roleId: AnyId,
    fields: { description?: string; name?: string; state?: P.Common.State },
  ) => Promise<void> = unbuilt
  const favoriteGroup: (group: Group | AnyId) => Promise<void> = unbuilt
  const unfavoriteGroup: (group: Group | AnyId) => Promise<void> = unbuilt
  const requestGroup: (id: AnyId) => Promise<Group | null> = unbuilt
  const requestGroupProfile: (id: AnyId) => Promise<GroupProfile | null> = unbuilt
  const updateCover: PictureUploads['updateCover'] = unbuilt
  const updateProfilePicture: PictureUploads['updateProfilePicture'] = unbuilt

  function $reset() {
    groups.clear()
    groupProfiles.clear()
    chat.$reset()
  }
  return {
    groups,
    groupProfiles,
    draggedGroup,
    editingGroups,
    groupMembershipView,
    getGroup,
    getGroupProfile,
    myGroups,
    setGroup,
    applyGroupChange,
    createGroup,
    updateGroup,
    updateMember,
    createRole,
    changeRole,
    favoriteGroup,
    unfavoriteGroup,
    requestGroup,
    requestGroupProfile,
    updateCover,
    updateProfilePicture,
    ...chat.operations,
    $reset,
  }
})
