import { onScopeDispose, type Ref } from 'vue'
import { usePreferencesStore } from '#client/stores/preferences.ts'

/** How far the pointer is from the panel's edge that it drags. */
const GRIP = 48
const [SMALLEST, LARGEST] = [0.2, 0.5]

/** Resizes the panel beside a page by dragging its edge. */
export function useSlideoutGrabber(content: Readonly<Ref<HTMLElement | null>>) {
  const preferences = usePreferencesStore()
  let drag: AbortController | null = null

  function resize({ clientX }: MouseEvent) {
    requestAnimationFrame(() => {
      if (!content.value) return
      const border = content.value.clientLeft
      const share = 1 - (clientX - border - GRIP) / (window.innerWidth - border)
      preferences.slideoutSize = `${Math.min(Math.max(share, SMALLEST), LARGEST) * 100}%`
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
      window.addEventListener('mousemove', resize, { signal: drag.signal })
      window.addEventListener('mouseup', stop, { signal: drag.signal })
    },
    onGrabberDoubleClick() {
      preferences.slideoutSize = '50%'
    },
  }
}
