import { computed, type MaybeRefOrGetter, toValue } from 'vue'
import { useRoute } from 'vue-router'
import type { Group } from '#client/model/group/group.ts'
import { routeParamNumber } from '#client/navigation/params.ts'
import { groupChatRoute } from '#client/navigation/routes.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useDockStore } from '#client/stores/dock.ts'
import { useGroupStore } from '#client/stores/group.ts'
import { logError } from '#client/util/errors.ts'
import { type AnyId, idValue } from '#client/util/ids.ts'
import { useNavigation } from '../navigation/useNavigation.ts'

export const isInvitedMember = (group: Group, accountId?: AnyId | null) =>
  accountId != null && group.members.isInvited(accountId)

/** Returns a group by its ID, by default only if it is a group of the active account. */
export function useGroupById(id: MaybeRefOrGetter<AnyId | null>, { rejectNonMemberGroups = true } = {}) {
  const [accountStore, groupStore] = [useAccountStore(), useGroupStore()]
  const allowedId = computed(() => {
    const given = toValue(id)
    if (given === null) return null
    return rejectNonMemberGroups && !groupStore.myGroups.has(idValue(given)) ? null : given
  })
  const group = computed(() => (allowedId.value === null ? null : groupStore.getGroup(allowedId.value)))
  const groupProfile = computed(() => (allowedId.value === null ? null : groupStore.getGroupProfile(allowedId.value)))
  const isInvited = computed(() => {
    const { activeProfile } = accountStore
    return Boolean(group.value && activeProfile && isInvitedMember(group.value, activeProfile.id))
  })
  return { group, groupProfile, isInvited }
}

/** Returns the group of the route. */
export function useCurrentGroup() {
  const route = useRoute()
  const groupId = computed(() => routeParamNumber(route, 'group'))
  return { groupId, groupStore: useGroupStore(), ...useGroupById(groupId) }
}

/** Navigates to the page of a group that the user visited last. */
export function useGroupNavigation() {
  const { navigateTo } = useNavigation()
  const getGroupRoute = (groupId: AnyId) => useDockStore().getLastRouteForGroup(groupId)
  async function navigateToGroup(groupId: AnyId) {
    try {
      await navigateTo(getGroupRoute(groupId))
    } catch (error) {
      logError(error)
      await navigateTo({ ...groupChatRoute(groupId), query: { sidebar: 'true' } })
    }
  }
  return { getGroupRoute, navigateToGroup }
}
