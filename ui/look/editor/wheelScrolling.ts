import type { Rendering } from './context.ts'
import { useWheelZoom } from './wheelZoom.ts'

/** The wheel scrolls the nearest box that can scroll under the pointer, or else zooms. */
export function useWheelScrolling(rendering: Rendering) {
  const zoom = useWheelZoom(rendering)
  return {
    onWheel(event: WheelEvent) {
      const { getNode, hoveredNodeId, markNeedsRender } = rendering
      for (let node = getNode(hoveredNodeId.value); node; node = getNode(node.parentNodeId))
        if (node.hasVerticalScroll || node.hasHorizontalScroll) {
          node.scrollX += event.deltaX
          node.scrollY += event.deltaY
          return markNeedsRender()
        }
      zoom.onWheel(event)
    },
  }
}
