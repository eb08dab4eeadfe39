import type { Ref } from 'vue'
import { unbuilt } from '../../unbuilt.ts'

/** How far from the newest message, in pixels, a way back to it is worth showing. */
export const SCROLL_TO_DISTANCE = 200
/** Between two pages, in milliseconds. */
export const PAGE_SPACING = 200

/** Calls `loadMore`, page by page, at the oldest end and while the content does not fill the window. */
export const useOlderMessages: (
  scrollWindow: Readonly<Ref<HTMLElement | null>>,
  options: { canLoadMore(): boolean; loadMore(): Promise<void> },
) => { reset(): void } = unbuilt

/** Brings a message to the middle of the window; false when it is not there. */
export const scrollToMessage: (scrollWindow: HTMLElement, id: number) => boolean = unbuilt
