import { computed, type ComputedRef, type MaybeRef, unref } from 'vue'
import type { Group } from '../../model/group/group.ts'
import type { PermissionCheckName } from '../../model/group/permissions.ts'
import { useAccountStore } from '../account.ts'

type MaybeGroup = MaybeRef<Group | null | undefined>

export function useGroupInformation(group: MaybeGroup) {
  /** Checks a condition for the active profile in the group. Returns false without a group or a profile. */
  function withGroupInformation(check: (group: Group, profileId: number) => boolean) {
    const found = unref(group)
    const profile = useAccountStore().activeProfile
    return found && profile ? check(found, profile.id) : false
  }
  return { withGroupInformation }
}

/** Returns a computed value for each permission. Invited users have no permissions until they join. */
function checkPermissions<C extends PermissionCheckName>(group: MaybeGroup, ...checks: C[]) {
  const { withGroupInformation } = useGroupInformation(group)
  const evaluate = (check: C) =>
    computed(() => withGroupInformation(({ members }, id) => !members.isInvited(id) && members[check](id)))
  return Object.fromEntries(checks.map(check => [check, evaluate(check)])) as Record<C, ComputedRef<boolean>>
}

export function useGroupChatPermissions(group: MaybeGroup) {
  const { canCreateChatMessages, canEditChatMessages } = checkPermissions(
    group,
    'canCreateChatMessages',
    'canEditChatMessages',
  )
  return { canCreateMessages: canCreateChatMessages, canEditMessages: canEditChatMessages }
}

export const useGroupLibraryPermissions = (group: MaybeGroup) =>
  checkPermissions(
    group,
    'canAuditLibraries',
    'canCreateLibraries',
    'canEditLibraries',
    'canTransferLibraries',
    'canViewLibraries',
  )

export const useGroupProfilePermissions = (group: MaybeGroup) => ({
  ...checkPermissions(group, 'canEditProfile'),
  canViewProfile: computed(() => true),
})

export const useGroupMemberPermissions = (group: MaybeGroup) =>
  checkPermissions(group, 'canCreateMembers', 'canEditMembers', 'canRemoveMembers')

export const useGroupRolePermissions = (group: MaybeGroup) => checkPermissions(group, 'canCreateRoles', 'canEditRoles')
