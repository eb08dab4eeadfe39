import { computed, type ComputedRef, type MaybeRef, unref } from 'vue'
import type { Group } from '../../model/group/group.ts'
import type { Question } from '../../model/group/permissions.ts'
import { useAccountStore } from '../account.ts'

type MaybeGroup = MaybeRef<Group | null | undefined>

export function useGroupInformation(group: MaybeGroup) {
  /** Checks a condition for the active profile in the group. Returns false without a group or a profile. */
  function withGroupInformation(question: (group: Group, profileId: number) => boolean) {
    const found = unref(group)
    const profile = useAccountStore().activeProfile
    return found && profile ? question(found, profile.id) : false
  }
  return { withGroupInformation }
}

/** Returns a computed value for each permission. Invited users have no permissions until they join. */
function answers<Q extends Question>(group: MaybeGroup, ...questions: Q[]) {
  const { withGroupInformation } = useGroupInformation(group)
  const ask = (question: Q) =>
    computed(() => withGroupInformation(({ members }, id) => !members.isInvited(id) && members[question](id)))
  return Object.fromEntries(questions.map(question => [question, ask(question)])) as Record<Q, ComputedRef<boolean>>
}

export function useGroupChatPermissions(group: MaybeGroup) {
  const { canCreateChatMessages, canEditChatMessages } = answers(group, 'canCreateChatMessages', 'canEditChatMessages')
  return { canCreateMessages: canCreateChatMessages, canEditMessages: canEditChatMessages }
}

export const useGroupLibraryPermissions = (group: MaybeGroup) =>
  answers(
    group,
    'canAuditLibraries',
    'canCreateLibraries',
    'canEditLibraries',
    'canTransferLibraries',
    'canViewLibraries',
  )

export const useGroupProfilePermissions = (group: MaybeGroup) => ({
  ...answers(group, 'canEditProfile'),
  canViewProfile: computed(() => true),
})

export const useGroupMemberPermissions = (group: MaybeGroup) =>
  answers(group, 'canCreateMembers', 'canEditMembers', 'canRemoveMembers')

export const useGroupRolePermissions = (group: MaybeGroup) => answers(group, 'canCreateRoles', 'canEditRoles')
