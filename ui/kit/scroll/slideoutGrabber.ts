import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** Resizes the panel beside a page by dragging its edge. */
export const useSlideoutGrabber: (content: Readonly<Ref<HTMLElement | null>>) => {
  onGrabberMouseDown(event: MouseEvent): void
  onGrabberDoubleClick(event: MouseEvent): void
} = unbuilt
