import { clamp } from '@vueuse/core'
import { onScopeDispose, type Ref } from 'vue'
import { usePreferencesStore } from '#client/stores/preferences.ts'

/** Distance between the pointer and the dragged edge of the panel, in pixels. */
const GRIP = 48
/** Minimum and maximum width of the panel, in percent of the window. */
export const SLIDEOUT_SIZES = { smallest: 20, largest: 50 }

export function resizeSlideout(percent: number) {
  usePreferencesStore().slideoutSize = `${clamp(percent, SLIDEOUT_SIZES.smallest, SLIDEOUT_SIZES.largest)}%`
}

/** Resizes the side panel of a page when its edge is dragged. */
export function useSlideoutGrabber(content: Readonly<Ref<HTMLElement | null>>) {
  let drag: AbortController | null = null

  function follow({ clientX }: MouseEvent) {
    requestAnimationFrame(() => {
      if (!content.value) return
      const border = content.value.clientLeft
      resizeSlideout(100 - ((clientX - border - GRIP) / (window.innerWidth - border)) * 100)
    })
  }
  function stop() {
    if (!drag) return
    drag.abort()
    drag = null
    document.body.style.userSelect = 'initial'
  }
  onScopeDispose(stop)
  return {
    onGrabberMouseDown() {
      stop()
      drag = new AbortController()
      document.body.style.userSelect = 'none'
      window.addEventListener('mousemove', follow, { signal: drag.signal })
      window.addEventListener('mouseup', stop, { signal: drag.signal })
    },
    onGrabberDoubleClick: () => resizeSlideout(SLIDEOUT_SIZES.largest),
  }
}
