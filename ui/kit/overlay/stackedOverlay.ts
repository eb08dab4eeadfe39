import { type Component, defineComponent, h, type InjectionKey, inject, provide } from 'vue'
import { useAppLayoutStore } from '../base/appLayout.ts'

const OVERLAY_KEY: InjectionKey<number> = Symbol('overlay')

/** Renders a dialog of the stack, and provides its key to the components inside. */
export const StackedOverlay = defineComponent({
  props: { entryKey: { type: Number, required: true }, component: { type: Object, required: true } },
  setup(props, { attrs }) {
    provide(OVERLAY_KEY, props.entryKey)
    return () => h(props.component as Component, attrs)
  },
  inheritAttrs: false,
})

/** Returns a function that removes the surrounding dialog, even if it isn't the topmost one. */
export function useOverlayRemoval() {
  const key = inject(OVERLAY_KEY, null)
  const layout = useAppLayoutStore()
  return () => (key === null ? layout.clearOverlay() : layout.closeOverlay(key))
}

/** Returns a function that tells whether the surrounding dialog is the topmost one. */
export function useIsTopmost() {
  const key = inject(OVERLAY_KEY, null)
  const layout = useAppLayoutStore()
  return () => key === null || layout.getOverlays().at(-1)?.key === key
}
