import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

export type VisualViewportRecord = Pick<
  VisualViewport,
  'height' | 'offsetLeft' | 'offsetTop' | 'pageLeft' | 'pageTop' | 'scale' | 'width'
>
/** The part of the page that is seen: a phone's keyboard makes it smaller. */
export const useVisualViewport: () => Readonly<Ref<VisualViewportRecord>> = unbuilt
