import { computed, type MaybeRef, unref } from 'vue'
import { useRoute } from 'vue-router'
import type { VisitedRoute } from '#client/navigation/routes.ts'

/** Whether the user just came back from the page of this entry. */
export function useBackHighlight(id: MaybeRef<number>, route: Pick<VisitedRoute, 'query'> = useRoute()) {
  return {
    isBackHighlighted: computed(() => Boolean(route.query.highlight) && Number(route.query.highlight) === unref(id)),
  }
}
