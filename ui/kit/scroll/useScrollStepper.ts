import { clamp, useEventListener } from '@vueuse/core'
import { readonly, type Ref, ref, watch } from 'vue'
import { useAppLayoutStore } from '../base/appLayout.ts'
import { useContentResize } from './useContentResize.ts'

export enum ScrollOrientation {
  Horizontal = 0,
  Vertical = 1,
}
const AXES = {
  [ScrollOrientation.Horizontal]: { side: 'left', offset: 'scrollLeft', size: 'scrollWidth', view: 'clientWidth' },
  [ScrollOrientation.Vertical]: { side: 'top', offset: 'scrollTop', size: 'scrollHeight', view: 'clientHeight' },
} as const

/** Scrolls a strip in steps, each a fraction of its visible size. */
export function useScrollStepper(
  el: Readonly<Ref<HTMLElement | null>>,
  orientation: ScrollOrientation,
  { scrollingIncrement = 1 } = {},
) {
  const layout = useAppLayoutStore()
  const { side, offset, size, view } = AXES[orientation]
  const share = clamp(scrollingIncrement, 0, 1)
  const canScrollBackward = ref(false)
  const canScrollForward = ref(false)

  function update() {
    const strip = el.value
    canScrollBackward.value = strip !== null && strip[offset] > 0
    // On scaled screens, offsets have fractions, while sizes are rounded.
    canScrollForward.value = strip !== null && strip[offset] < strip[size] - strip[view] - 1
  }
  const updateSoon = () => void requestAnimationFrame(update)
  useEventListener(el, 'scroll', updateSoon, { passive: true })
  useContentResize(el, updateSoon)
  watch(el, update, { immediate: true, flush: 'post' })

  const scrollBy = (distance: number) => el.value?.scrollBy({ [side]: distance, behavior: layout.scrollToBehavior })
  return {
    canScrollBackward: readonly(canScrollBackward),
    canScrollForward: readonly(canScrollForward),
    scrollBackward() {
      if (el.value && canScrollBackward.value) scrollBy(-Math.min(el.value[offset], el.value[view] * share))
    },
    scrollForward() {
      if (el.value && canScrollForward.value) scrollBy(el.value[view] * share)
    },
  }
}
