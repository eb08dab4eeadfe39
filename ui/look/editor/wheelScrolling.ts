import { pointerCoordinate } from '../values/coordinates.ts'
import type { Rendering } from './context.ts'
import { useWheelZoom } from './wheelZoom.ts'

/**
 * Scrolls the nearest box under the pointer that overflows in the direction of the wheel, or zooms if there is none.
 */
export function useWheelScrolling(rendering: Rendering) {
  const { canvas, getNode, hitTest, markNeedsRender, tool } = rendering
  const { onWheel: zoom } = useWheelZoom(rendering)

  /**
   * Returns the box to scroll. This needs a hit test, since no box is hovered while the pointer is on a selected one.
   */
  function findScrollable(event: WheelEvent) {
    const context = canvas.value?.getContext('2d')
    if (!context || !tool.value.findsBoxes) return null
    let node = hitTest(context, pointerCoordinate(event))?.node ?? null
    while (node && !(node.hasVerticalScroll && event.deltaY) && !(node.hasHorizontalScroll && event.deltaX))
      node = getNode(node.parentNodeId)
    return node
  }
  return {
    onWheel(event: WheelEvent) {
      event.preventDefault()
      const node = findScrollable(event)
      if (!node) return zoom(event)
      node.scrollBy(event.deltaX, event.deltaY)
      markNeedsRender()
    },
  }
}
