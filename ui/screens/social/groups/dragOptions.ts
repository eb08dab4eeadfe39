import type { SortableEvent } from 'vue-draggable-plus'

/** Drag and drop options for lists and groups. Touch needs a long press first, since an immediate movement scrolls. */
export const DRAG_OPTIONS = {
  animation: 150,
  delay: 300,
  delayOnTouchOnly: true,
  clone: <T>(entry: T) => entry,
  /** Prevents the native drag that some browsers start on a long touch, since it would end this one. */
  onChoose({ item, originalEvent }: SortableEvent & { originalEvent?: Partial<PointerEvent> }) {
    if (originalEvent?.pointerType === 'touch') item.draggable = false
  },
}
