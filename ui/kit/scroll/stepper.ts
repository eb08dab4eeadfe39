import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

export enum ScrollOrientation {
  Horizontal = 0,
  Vertical = 1,
}
/** Scrolls a strip by steps, each a share of what is visible. */
export const useScrollStepper: (
  el: Readonly<Ref<HTMLElement | null>>,
  orientation: ScrollOrientation,
  options?: { scrollingIncrement?: number },
) => {
  canScrollBackward: Readonly<Ref<boolean>>
  canScrollForward: Readonly<Ref<boolean>>
  scrollBackward(): void
  scrollForward(): void
} = unbuilt
