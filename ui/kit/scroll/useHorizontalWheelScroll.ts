import { useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'

/** Scrolls an element horizontally when the mouse wheel is turned over it. */
export function useHorizontalWheelScroll(el: Readonly<Ref<HTMLElement | null>>) {
  useEventListener(
    el,
    'wheel',
    event => {
      event.stopPropagation()
      event.preventDefault()
      const { deltaX, deltaY } = event
      requestAnimationFrame(() => {
        if (el.value) el.value.scrollLeft += Math.abs(deltaY) > Math.abs(deltaX) ? deltaY : deltaX
      })
    },
    { passive: false },
  )
}
