import { computed, onBeforeUnmount, onMounted, type Ref, ref } from 'vue'
import { injectScrollVisibilityContext } from '#ui/kit/scroll/visibility.ts'
import { injectChatWindowContext } from '../context.ts'

interface PartOptions {
  /** Whether the part is rendered even far outside the viewport. */
  mustRender(): boolean
  /** Estimated height of a part that isn't rendered at first, in pixels. Null if it's rendered at once. */
  placeholderHeight?: number | null
}
/**
 * Renders a part of a chat only near the viewport; elsewhere, an empty element keeps its height. Selected parts are
 * always rendered: otherwise, copied text would be incomplete, and a selection whose end was removed couldn't be
 * extended.
 */
export function useVirtualizedPart(
  el: Readonly<Ref<HTMLElement | null>>,
  { mustRender, placeholderHeight = null }: PartOptions,
) {
  const { observeNearness } = injectScrollVisibilityContext()
  const context = injectChatWindowContext()
  const isNear = ref(placeholderHeight === null)
  const height = ref(placeholderHeight ?? 0)
  const isSelected = ref(false)
  const isRendered = computed(() => isNear.value || isSelected.value || mustRender())
  const style = computed(() => (isRendered.value ? undefined : { height: `${height.value}px` }))
  function set(reason: Ref<boolean>, value: boolean) {
    if (reason.value && !value && el.value) height.value = el.value.getBoundingClientRect().height
    reason.value = value
  }
  const setVisible = (value: boolean) => set(isNear, value)
  const setSelected = (value: boolean) => set(isSelected, value)
  let stops: (() => void)[] = []
  onMounted(() => {
    if (el.value && context)
      stops = [observeNearness(el.value, setVisible), context.selectedParts.observe(el.value, setSelected)]
  })
  onBeforeUnmount(() => {
    for (const stop of stops) stop()
  })
  return { isRendered, isSelected, setVisible, style }
}
