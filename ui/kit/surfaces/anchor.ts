import type { Placement, VirtualElement } from '@floating-ui/vue'

export type { Placement }
/** What a floating surface is placed against: an element, or a spot that acts as one. */
export type Anchor = Element | VirtualElement | null

/** An anchor of one pixel, in viewport coordinates. */
export function virtualElementAtPoint({ x, y }: { x: number; y: number }): VirtualElement {
  const box = new DOMRect(x, y, 1, 1)
  return { getBoundingClientRect: () => box, getClientRects: () => [box] as unknown as DOMRectList }
}

/** The edge from which a drawer slides in. A placement beside an anchor gives its side. */
export type Direction = 'bottom' | 'top' | 'left' | 'right'
