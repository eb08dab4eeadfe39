import type { SortableEvent } from 'vue-draggable-plus'

/** How lists and groups are dragged. A finger holds on first: moving at once, it scrolls. */
export const SORTING = {
  animation: 150,
  delay: 300,
  delayOnTouchOnly: true,
  clone: <T>(entry: T) => entry,
  /** Where a finger that holds on also begins the browser's own drag, that one would end this. */
  onChoose({ item, originalEvent }: SortableEvent & { originalEvent?: Partial<PointerEvent> }) {
    if (originalEvent?.pointerType === 'touch') item.draggable = false
  },
}
