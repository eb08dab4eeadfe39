import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { routeParamNumber } from '#client/navigation/params.ts'
import { useCurrentGroup } from '#ui/kit/group/useGroup.ts'

/** Provides the role in the route, from the group in the route. */
export function useGroupRoleFromRoute() {
  const route = useRoute()
  const { group } = useCurrentGroup()
  const roleId = computed(() => (group.value ? routeParamNumber(route, 'role') : null))
  const role = computed(() => (roleId.value === null ? null : (group.value?.members.getRole(roleId.value) ?? null)))
  return { roleId, role }
}
