import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { routeParamNumber } from '#client/navigation/params.ts'
import { useAccountStore } from '#client/stores/account.ts'
import { useGroupStore } from '#client/stores/group.ts'

/** Returns the group or account for which the user acts: the group of the route, or else the active account. */
export function useCreatingEntity() {
  const [accountStore, groupStore, route] = [useAccountStore(), useGroupStore(), useRoute()]
  const creatingEntity = computed(() => {
    const groupId = routeParamNumber(route, 'group')
    return groupId === null ? accountStore.activeAccount : groupStore.getGroup(groupId)
  })
  return { creatingEntity, accountStore, groupStore }
}
