import { clamp } from '@vueuse/core'
import { onScopeDispose, type Ref } from 'vue'
import { usePreferencesStore } from '#client/stores/preferences.ts'

/** How far the pointer is from the panel's edge that it drags. */
const GRIP = 48
/** How much of the window the panel can take, in percent. */
export const SLIDEOUT_SIZES = { smallest: 20, largest: 50 }

export function resizeSlideout(percent: number) {
  usePreferencesStore().slideoutSize = `${clamp(percent, SLIDEOUT_SIZES.smallest, SLIDEOUT_SIZES.largest)}%`
}

/** Resizes the panel beside a page by dragging its edge. */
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
