import type { ComputedRef, MaybeRefOrGetter } from 'vue'
import type { RouteLocationRaw } from 'vue-router'
import type { Group } from '#client/model/group/group.ts'
import type { GroupProfile } from '#client/model/group/profile.ts'
import type { useGroupStore } from '#client/stores/group.ts'
import type { AnyId } from '#client/util/ids.ts'
import { unbuilt } from '../../unbuilt.ts'

interface FoundGroup {
  group: ComputedRef<Group | null>
  groupProfile: ComputedRef<GroupProfile | null>
  /** The active profile has not answered the group's invitation yet. */
  isInvited: ComputedRef<boolean>
}
/** By default only a group to which the active account belongs. */
export const useGroupById: (
  id: MaybeRefOrGetter<AnyId | null>,
  options?: { rejectNonMemberGroups?: boolean },
) => FoundGroup = unbuilt
/** The group that the route names. */
export const useCurrentGroup: () => FoundGroup & {
  groupId: ComputedRef<number | null>
  groupStore: ReturnType<typeof useGroupStore>
} = unbuilt
export const isInvitedMember: (group: Group, accountId?: AnyId | null) => boolean = unbuilt
/** Opens a group where the user last left it. */
export const useGroupNavigation: () => {
  getGroupRoute(groupId: AnyId): RouteLocationRaw
  navigateToGroup(groupId: AnyId): Promise<void>
} = unbuilt
