import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** Buttons that scroll a list which is longer than its place. */
export const useScrollControls: (
  el: Readonly<Ref<HTMLElement | null>>,
  vertical?: boolean,
) => {
  canScrollBack: Readonly<Ref<boolean>>
  canScrollForward: Readonly<Ref<boolean>>
  showScrollControls: Readonly<Ref<boolean>>
  measureEl(): void
  onScroll(): void
  scrollBack(): void
  scrollForward(): void
} = unbuilt
