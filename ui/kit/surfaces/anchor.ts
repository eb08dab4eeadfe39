import type { Placement, VirtualElement } from '@floating-ui/vue'

export type { Placement }
/** Reference for the position of a floating element: another element, or a virtual one such as a point. */
export type Anchor = Element | VirtualElement | null

/** Returns an anchor of one pixel at a point in viewport coordinates. */
export function virtualElementAtPoint({ x, y }: { x: number; y: number }): VirtualElement {
  const box = new DOMRect(x, y, 1, 1)
  return { getBoundingClientRect: () => box, getClientRects: () => [box] as unknown as DOMRectList }
}

/** Edge of the window from which a drawer slides in. */
export type Direction = 'bottom' | 'top' | 'left' | 'right'
