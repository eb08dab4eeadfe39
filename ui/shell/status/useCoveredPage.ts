import { type Ref, watch } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'

/** While a notice covers the page, its alerts wait; and whoever was writing goes on when it has gone. */
export function useCoveredPage(isCovered: Readonly<Ref<boolean>>) {
  const alerts = useAlertStore()
  let focused: HTMLElement | null = null
  watch(isCovered, alerts.setCovered, { immediate: true })
  // Before the notice is drawn. A dialog that sees the focus go there would fetch it back and select all of the field.
  watch(isCovered, covered => {
    if (!covered) return
    focused = document.activeElement as HTMLElement | null
    focused?.blur()
  })
  // After it has gone: what is inert takes no focus.
  watch(isCovered, covered => covered || focused?.focus(), { flush: 'post' })
}
