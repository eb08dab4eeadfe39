import { useEventListener, useRafFn } from '@vueuse/core'
import { type Ref, ref } from 'vue'

const NOWHERE = { height: 0, offsetLeft: 0, offsetTop: 0, pageLeft: 0, pageTop: 0, scale: 1, width: 0 }
type VisualViewportRecord = typeof NOWHERE

function read(): VisualViewportRecord {
  const { visualViewport } = window
  if (!visualViewport) return NOWHERE
  const { height, offsetLeft, offsetTop, pageLeft, pageTop, scale, width } = visualViewport
  return { height, offsetLeft, offsetTop, pageLeft, pageTop, scale, width }
}

/** Returns the visible part of the page, which shrinks while a soft keyboard is open. */
export function useVisualViewport(): Readonly<Ref<VisualViewportRecord>> {
  const viewport = ref(read())
  const { resume } = useRafFn(() => (viewport.value = read()), { immediate: false, once: true })
  useEventListener(window.visualViewport, ['resize', 'scroll'], resume, { passive: true })
  return viewport
}
