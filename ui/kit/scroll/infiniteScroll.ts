import type { MaybeRef, MaybeRefOrGetter, Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

interface InfiniteScrollOptions {
  disabled?: MaybeRef<boolean>
  /** Where the list begins; it grows at the other end. */
  startAt?: 'top' | 'bottom'
  threshold?: number
}
/** Loads more near the growing end of a list, and knows when a way back to its start is worth showing. */
export const useInfiniteScroll: (
  el: MaybeRefOrGetter<HTMLElement | null>,
  loadMore?: () => Promise<unknown>,
  options?: InfiniteScrollOptions,
) => { onScroll(): void; showScrollToButton: Ref<boolean>; toStart(): void } = unbuilt
