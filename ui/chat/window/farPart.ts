import { computed, onBeforeUnmount, onMounted, type Ref, ref } from 'vue'
import { injectScrollVisibilityContext } from '#ui/kit/scroll/visibility.ts'
import { injectChatWindowContext } from '../context.ts'

interface Part {
  /** Is drawn wherever it is. */
  isNeeded(): boolean
  /** About how high it is, for what has never been drawn. */
  startsFar?: number | null
}
/**
 * A part of a chat that, far outside the window, keeps its height and draws nothing. What is selected is drawn wherever
 * it is: it would be copied without the rest, and a selection whose end is gone can't be made longer.
 */
export function useFarPart(el: Readonly<Ref<HTMLElement | null>>, { isNeeded, startsFar = null }: Part) {
  const { observeNearness } = injectScrollVisibilityContext()
  const context = injectChatWindowContext()
  const isNear = ref(startsFar === null)
  const height = ref(startsFar ?? 0)
  const isSelected = ref(false)
  const isDrawn = computed(() => isNear.value || isSelected.value || isNeeded())
  const style = computed(() => (isDrawn.value ? undefined : { height: `${height.value}px` }))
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
  return { isDrawn, isSelected, setVisible, style }
}
