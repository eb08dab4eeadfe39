import { type Component, defineComponent, h, type InjectionKey, inject, provide } from 'vue'
import { useAppLayoutStore } from '../base/appLayout.ts'

const OVERLAY_KEY: InjectionKey<number> = Symbol('overlay')

/** One dialog of the stack. What is inside can find out which one that is. */
export const StackedOverlay = defineComponent({
  props: { entryKey: { type: Number, required: true }, component: { type: Object, required: true } },
  setup(props, { attrs }) {
    provide(OVERLAY_KEY, props.entryKey)
    return () => h(props.component as Component, attrs)
  },
  inheritAttrs: false,
})

/** Takes the surrounding dialog off the stack, whatever was opened above it. */
export function useRemoval() {
  const key = inject(OVERLAY_KEY, null)
  const layout = useAppLayoutStore()
  return () => (key === null ? layout.clearOverlay() : layout.closeOverlay(key))
}

/** Whether no other dialog stands above the surrounding one. */
export function useIsTopmost() {
  const key = inject(OVERLAY_KEY, null)
  const layout = useAppLayoutStore()
  return () => key === null || layout.getOverlays().at(-1)?.key === key
}
