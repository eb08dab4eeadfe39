import { type Ref, watch } from 'vue'
import { useAlertStore } from '#client/stores/alert.ts'

/** Pauses alerts while a notice covers the page, and restores the focus afterwards. */
export function usePauseWhileCovered(isCovered: Readonly<Ref<boolean>>) {
  const alerts = useAlertStore()
  let focused: HTMLElement | null = null
  watch(isCovered, alerts.setCovered, { immediate: true })
  // Runs before the notice is rendered. A dialog that loses the focus to the notice would take it back and select all
  // text of its field.
  watch(isCovered, covered => {
    if (!covered) return
    focused = document.activeElement as HTMLElement | null
    focused?.blur()
  })
  // Runs after the notice is removed, since inert elements can't be focused.
  watch(isCovered, covered => covered || focused?.focus(), { flush: 'post' })
}
